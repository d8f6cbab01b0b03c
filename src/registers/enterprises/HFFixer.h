#pragma once

class QWidget;

// Undoes the scaling of a window to the screen's resolution, so that it keeps the pixels it was laid out in. A window
// whose scaling is switched off is left alone: it has the type size of everything else.
class THFFixer {
public:
    static constexpr int DesignedPixelsPerInch = 96;

    void fix(QWidget &window); // for the screen that it is on
    void fix(QWidget &window, int pixelsPerInch); // changes size and font once for each resolution

    int LastPixelsPerInch = DesignedPixelsPerInch;
    bool Scaled = true;
};
