#pragma once

#include <QString>

// The code page of DOS, in which old programs write Russian texts.
namespace Cp866 {

QString decode(QByteArrayView bytes);

} // namespace Cp866
