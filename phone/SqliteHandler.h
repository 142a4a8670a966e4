#pragma once

#include "phone/NativeHost.h"

namespace phone
{

// Makes the handler of "sqlite.invoke", which runs SQL on libsqlite3 with one connection per open database.
// It runs any statement: they all come from sdk/core/storage/, which passes values as bound arguments.
NativeHost::Handler MakeSqliteHandler();

} // namespace phone
