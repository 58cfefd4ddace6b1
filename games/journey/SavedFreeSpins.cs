using Korval.Reels;

namespace Korval.Games.Journey;

/// <summary>
/// The free spins that each player has left, by account id. The server reports them only with the reply to a spin, so the
/// client remembers them when the player leaves the slot. They are kept until the program ends, even after a lost connection.
/// </summary>
internal sealed class SavedFreeSpins : Dictionary<long, FreeSpins?>;
