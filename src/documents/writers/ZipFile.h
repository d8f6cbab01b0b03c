#pragma once

#include <QByteArray>

#include <vector>

// A file of a ZIP package.
struct ZipEntry {
    QByteArray name, bytes = {};
};

// The package is made in memory. Throws ERTFException.
QByteArray zipped(const std::vector<ZipEntry> &entries);
