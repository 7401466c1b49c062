#pragma once

/// The demo's offers without a server, for `--screen` and the tests.
namespace SampleStore {

/// Makes the sample player, and offers him every row of db_Offers and every contract: new, in stock, with a full piggy
/// bank and a day left in the season store. The products are loaded two frames later.
void Ensure();

}  // namespace SampleStore
