#pragma once

// Makes the economic rows and families of fact variants known by their class names.
void registerFactClasses();
