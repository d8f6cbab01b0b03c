#pragma once

class TFamily;

// A plan that is changed to start later finds some of its investments made already. In `copies`, the assets of that
// plan before they are parsed, what is in operation by then becomes an asset of the start, and what has been spent on
// an object that is not becomes an unfinished investment. An object that is still being paid for gets both rows.
void carryAssetsToLaterStart(const TFamily &assets, TFamily &copies);
