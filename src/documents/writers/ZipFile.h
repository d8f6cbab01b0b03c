#pragma once

#include <QByteArray>

#include <functional>
#include <vector>

// A file of a ZIP package: its bytes, or what gives them piece by piece until a piece is empty.
struct ZipEntry {
    QByteArray name, bytes = {};
    std::function<QByteArray()> next = {};
};

// The package is made in memory. Throws ERTFException, and what next throws.
QByteArray zipped(const std::vector<ZipEntry> &entries);
