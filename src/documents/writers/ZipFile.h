#pragma once

#include <QByteArray>

#include <vector>

// A file of a ZIP package, which is made in memory.
struct ZipEntry {
    QByteArray name, bytes;
};

QByteArray zipped(const std::vector<ZipEntry> &entries); // throws ERTFException
