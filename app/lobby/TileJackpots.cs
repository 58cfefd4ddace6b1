namespace Korval.Lobby;

/// <summary>The jackpots on the tiles of the lobby: those of the server for players, simulated ones for guests.</summary>
internal sealed class TileJackpots(IReadOnlyList<GameTile> tiles) : Component
{
    private const int SimulatedIncreasePerSecond = 50;

    private Routine? simulationRoutine;

    protected override void OnEnable() => Host.Get<Jackpots>().Changed.Listen(UntilDisabled, _ => ShowServerAmounts());

    public void StartSimulation() => simulationRoutine = UntilDisabled.Run(SimulateJackpots());

    private IEnumerator<Wait> SimulateJackpots()
    {
        GameTile[] jackpotTiles = [.. tiles.Where(static tile => tile.Jackpot != null)];
        foreach (GameTile tile in jackpotTiles)
        {
            tile.Jackpot!.ShowImmediately(tile.Game.GuestJackpot);
        }

        while (true)
        {
            yield return 1;
            foreach (GameTile tile in jackpotTiles)
            {
                tile.Jackpot!.Show(tile.Jackpot.Amount + SimulatedIncreasePerSecond, startsSoon: true);
            }
        }
    }

    /// <summary>Requests the jackpots of the server, which replace the simulated ones.</summary>
    public void LoadServerJackpots()
    {
        simulationRoutine?.Stop();
        foreach (GameTile tile in tiles)
        {
            tile.Jackpot?.ShowImmediately(0); // so that the jackpots do not count up from the simulated ones
        }

        this.SendInBackground(new OutgoingRequest("MINIGAME.GET_POT_ALL"), Host.Get<Jackpots>().Read);
        ShowServerAmounts();
    }

    private void ShowServerAmounts()
    {
        if (!Host.Get<SessionData>().loggedIn)
        {
            return;
        }

        foreach (GameTile tile in tiles)
        {
            long? amount = Host.Get<Jackpots>().Find(tile.Game.ServerKey, Jackpots.Bets[^1]);
            tile.IsJackpotKnown = amount != null;
            tile.Jackpot?.Show(amount ?? 0);
        }
    }
}
