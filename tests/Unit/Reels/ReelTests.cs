using Korval.Reels;

namespace Korval.Tests.Reels;

public sealed class ReelTests
{
    private readonly TestHost host = new();
    private readonly List<int> stopped = [];
    private readonly ReelSet reels;

    public ReelTests()
    {
        host.Show(ReelSet.Make(Box.InParent(0, 0, 600, 300), new()
        {
            Reels = [.. Enumerable.Range(0, 3).Select(static reel => new Reel(Box.InParent(200 * reel, 0, 200, 300), SymbolWidth: 90, RowCount: 3))],
            SymbolKindCount = 8,
            SymbolDrawing = static _ => new ArtDrawing("effects/coin-1"),
            StopSeconds = [1, 1.2, 1.4],
            IsBigWinPossible = static symbols => symbols.All(static symbol => symbol == 7),
        }, out reels));
        reels.ReelStopped = stopped.Add;
    }

    /// <summary>Every phase in which an answer can come, from the frame of the press on.</summary>
    [Fact]
    public void They_land_on_their_symbols_from_any_phase()
    {
        for (int frames = 0; frames < 40; frames++)
        {
            int[] symbols = [.. Enumerable.Range(frames, 9).Select(static i => i * 5 % 8)];
            stopped.Clear();
            reels.SpeedFactor = 1 + frames % 3;
            reels.Spin();
            host.Advance(frames * TestHost.FrameTime);
            reels.Stop(symbols, fast: frames % 2 == 0);
            host.Until(() => reels.IsStopped, limit: 2);
            Assert.Equal(symbols, reels.Symbols);
            Assert.Equal([0, 1, 2], stopped);
        }
    }

    [Fact]
    public void Each_stops_at_its_time()
    {
        reels.Spin();
        host.Advance(0.5);
        double answered = host.Now;
        reels.Stop(new int[9]);
        List<double> times = [];
        reels.ReelStopped = _ => times.Add(host.Now - answered);
        host.Until(() => reels.IsStopped);
        Assert.Equal([1, 1.2, 1.4], times.Select(static time => Math.Round(time, 1)));
    }

    [Fact]
    public void Without_an_answer_the_old_symbols_come_back()
    {
        reels.Show([1, 2, 3, 4, 5, 6, 7, 0, 1]);
        reels.Spin();
        host.Advance(1);
        reels.Stop();
        host.Until(() => reels.IsStopped, limit: 1);
        Assert.Equal([1, 2, 3, 4, 5, 6, 7, 0, 1], reels.Symbols);
    }

    [Fact]
    public void An_odd_or_missing_symbol_costs_its_cell_alone()
    {
        reels.Show(new int[9]);
        reels.Spin();
        reels.Stop([1, -1, 8, 2]);
        host.Until(() => reels.IsStopped);
        Assert.Equal([1, 0, 0, 2, 0, 0, 0, 0, 0], reels.Symbols);
    }

    [Theory]
    [InlineData(false, 3.4)]
    [InlineData(true, 0.7)]
    public void A_reel_that_can_bring_the_great_win_lets_one_wait_until_the_player_presses(bool presses, double rests)
    {
        reels.Spin();
        host.Advance(0.4);
        double answered = host.Now;
        reels.Stop([7, 7, 7, 7, 7, 7, 1, 2, 3]);
        if (presses)
        {
            host.Advance(0.2);
            host.ClickAt(new(300, 810));
        }

        host.Until(() => reels.IsStopped);
        Assert.InRange(host.Now - answered, rests - 0.4, rests + 0.4);
        Assert.Equal([7, 7, 7, 7, 7, 7, 1, 2, 3], reels.Symbols);
    }

    [Fact]
    public void Hidden_in_mid_turn_they_lie_on_what_was_answered()
    {
        reels.Spin();
        host.Advance(0.4);
        reels.Stop([7, 6, 5, 4, 3, 2, 1, 0, 1]);
        reels.Node.Active = false;
        reels.Node.Active = true;
        Assert.True(reels.IsStopped);
        Assert.Equal([7, 6, 5, 4, 3, 2, 1, 0, 1], reels.Symbols);
    }
}
