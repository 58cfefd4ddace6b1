/*
 * Runs a set of three reels with three rows on the test host and checks when they stop and on
 * which symbols. The constructor builds the set and records each stopped reel. A test calls Spin,
 * lets some time pass, calls Stop with the nine symbols of the reply, or with none, and advances
 * frames until IsStopped. It then compares Symbols, the stopping order or the elapsed time.
 */
using Korval.Reels;

namespace Korval.Tests.Reels;

public sealed class ReelTests
{
    private readonly TestHost host = new();
    private readonly List<int> stoppedReels = [];
    private readonly ReelSet reels;

    public ReelTests()
    {
        host.Show(ReelSet.MakeNode(Box.InParent(0, 0, 600, 300), new()
        {
            Reels = [.. Enumerable.Range(0, 3).Select(static reel => new Reel(Box.InParent(200 * reel, 0, 200, 300), SymbolWidth: 90, RowCount: 3))],
            SymbolKindCount = 8,
            GetSymbolDrawing = static _ => new ArtDrawing("effects/coin-1"),
            StopDelaySeconds = [1, 1.2, 1.4],
            IsBigWinPossible = static symbols => symbols.All(static symbol => symbol == 7),
        }, out reels));
        reels.ReelStopped = stoppedReels.Add;
    }

    /// <summary>The result arrives after 0 to 39 frames of spinning.</summary>
    [Fact]
    public void Reels_land_on_the_final_symbols_whenever_the_reply_arrives()
    {
        for (int frames = 0; frames < 40; frames++)
        {
            // Multiplying by 5 modulo 8 keeps the symbols valid and changes them in each round, so
            // leftovers of the last round cannot pass. Round 0 gives 0, 5, 2, 7, 4, 1, 6, 3, 0.
            int[] symbols = [.. Enumerable.Range(frames, 9).Select(static i => i * 5 % 8)];
            stoppedReels.Clear();
            reels.SpeedFactor = 1 + frames % 3;
            reels.Spin();
            host.Advance(frames * TestHost.FrameSeconds);
            // Speeds 1 to 3 alternate with fast and normal stops, so six rounds cover each
            // combination.
            reels.Stop(symbols, fast: frames % 2 == 0);
            host.AdvanceUntil(() => reels.IsStopped, maxSeconds: 2);
            Assert.Equal(symbols, reels.Symbols);
            Assert.Equal([0, 1, 2], stoppedReels);
        }
    }

    [Fact]
    public void Each_reel_stops_at_its_configured_time()
    {
        reels.Spin();
        host.Advance(0.5);
        double replyTime = host.Now;
        // Nine zeros cannot form the big win, which needs 7s, so no extra delay distorts the
        // times.
        reels.Stop(new int[9]);
        List<double> times = [];
        // This replaces the handler from the constructor. Times count from the reply, not from the
        // start of the spin half a second earlier.
        reels.ReelStopped = _ => times.Add(host.Now - replyTime);
        host.AdvanceUntil(() => reels.IsStopped);
        Assert.Equal([1, 1.2, 1.4], times.Select(static time => Math.Round(time, 1)));
    }

    [Fact]
    public void The_previous_symbols_return_if_there_is_no_reply()
    {
        reels.Show([1, 2, 3, 4, 5, 6, 7, 0, 1]);
        reels.Spin();
        host.Advance(1);
        // Without symbols, Stop has to bring back those shown before Spin.
        reels.Stop();
        host.AdvanceUntil(() => reels.IsStopped, maxSeconds: 1);
        Assert.Equal([1, 2, 3, 4, 5, 6, 7, 0, 1], reels.Symbols);
    }

    [Fact]
    public void An_invalid_or_missing_symbol_leaves_its_cell_unchanged()
    {
        reels.Show(new int[9]);
        reels.Spin();
        // -1 and 8 lie outside 0 to 7, and the last five cells get no symbol. These seven cells
        // keep the 0 shown before.
        reels.Stop([1, -1, 8, 2]);
        host.AdvanceUntil(() => reels.IsStopped);
        Assert.Equal([1, 0, 0, 2, 0, 0, 0, 0, 0], reels.Symbols);
    }

    [Theory]
    [InlineData(false, 3.4)]
    [InlineData(true, 0.7)]
    public void Reels_stop_later_while_a_big_win_is_possible_unless_clicked(bool clicksReel, double expectedSeconds)
    {
        reels.Spin();
        host.Advance(0.4);
        double replyTime = host.Now;
        reels.Stop([7, 7, 7, 7, 7, 7, 1, 2, 3]);
        if (clicksReel)
        {
            host.Advance(0.2);
            // The x of 300 is the middle of the second reel, which spans 200 to 400.
            host.ClickAt(new(300, 810));
        }

        host.AdvanceUntil(() => reels.IsStopped);
        // The ranges are 3.0 to 3.8 seconds without a click and 0.3 to 1.1 with one. Neither
        // contains 1.4, the usual time of the last reel.
        Assert.InRange(host.Now - replyTime, expectedSeconds - 0.4, expectedSeconds + 0.4);
        Assert.Equal([7, 7, 7, 7, 7, 7, 1, 2, 3], reels.Symbols);
    }

    [Fact]
    public void Hiding_spinning_reels_stops_them_on_the_final_symbols()
    {
        reels.Spin();
        host.Advance(0.4);
        reels.Stop([7, 6, 5, 4, 3, 2, 1, 0, 1]);
        reels.Node.Active = false;
        // No frame runs between hiding and showing, so the final symbols must be set at once and
        // not by the animation.
        reels.Node.Active = true;
        Assert.True(reels.IsStopped);
        Assert.Equal([7, 6, 5, 4, 3, 2, 1, 0, 1], reels.Symbols);
    }
}
