#pragma once

#include "documents/IRTFPicture.h"

#include <QByteArray>

// A picture as it comes out: cropped, and no wider than the text.
struct PictureBox {
    QByteArray png; // empty: there is no image
    int width = 0, height = 0; // twips

    explicit PictureBox(const IRTFPicture &picture); // throws ERTFException
};
