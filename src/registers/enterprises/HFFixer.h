#pragma once

class QWidget;

// Undoes the scaling of a window to the screen's resolution, so that it keeps the pixels it was laid out in.
class THFFixer {
public:
    static constexpr int DesignedPixelsPerInch = 96;

    void fix(QWidget &window); // for the screen that it is on
    void fix(QWidget &window, int pixelsPerInch); // changes size and font once for each resolution

    int LastPixelsPerInch = DesignedPixelsPerInch;
};
