#pragma once

#include <QString>

#include <vector>

// A file of a ZIP package.
struct ZipEntry {
    QByteArray name, bytes = {};
    QString file = {}; // holds the content in place of the bytes
};

// The package is made in memory. Throws ERTFException.
QByteArray zipped(const std::vector<ZipEntry> &entries);
