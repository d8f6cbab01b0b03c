#pragma once

// Makes all rows and families of variants known by the names that files give them. Once, before the first variant.
void registerModelClasses();
