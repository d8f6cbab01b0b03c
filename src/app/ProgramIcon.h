#pragma once

class QIcon;

QIcon programIcon(); // a sheet with figures
