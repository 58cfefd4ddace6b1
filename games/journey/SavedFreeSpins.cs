using Korval.Reels;

namespace Korval.Games.Journey;

/// <summary>
/// Free spins that are left from earlier visits, for each player: the server does not tell of them before the next spin. They
/// last as long as the program, also when the client begins anew.
/// </summary>
internal sealed class SavedFreeSpins : Dictionary<long, FreeSpins?>;
