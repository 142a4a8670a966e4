#pragma once

#include "phone/NativeHost.h"

namespace phone
{

// Makes the handler of "sqlite.invoke", which runs SQL on libsqlite3 with one connection per open database.
NativeHost::Handler MakeSqliteHandler();

} // namespace phone
