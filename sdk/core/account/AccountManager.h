#pragma once

// Keeps the AccountDataStore. Nobody can sign in.
namespace sdk::AccountManager
{

void Prepare();

} // namespace sdk::AccountManager
