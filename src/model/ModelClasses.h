#pragma once

void registerModelClasses(); // all rows and families of variants, by the names that files give them; once, before the
                             // first
