using Korval.Reels;

namespace Korval.Tests.Reels;

public sealed class ReelTests
{
    private readonly TestHost host = new();
    private readonly List<int> stopped = [];
    private readonly ReelSet reels;

    public ReelTests()
    {
        host.Show(ReelSet.Make(Box.In(0, 0, 600, 300), new()
        {
            Reels = [.. Enumerable.Range(0, 3).Select(static reel => new Reel(Box.In(200 * reel, 0, 200, 300), Size: 90, Rows: 3))],
            Symbols = 8,
            Face = static _ => new ArtDrawing("effects/coin-1"),
            Rests = [1, 1.2, 1.4],
            Tempts = static symbols => symbols.All(static symbol => symbol == 7),
        }, out reels));
        reels.Stopped = stopped.Add;
    }

    /// <summary>Every phase in which an answer can come, from the frame of the press on.</summary>
    [Fact]
    public void They_land_on_their_symbols_from_any_phase()
    {
        for (int frames = 0; frames < 40; frames++)
        {
            int[] symbols = [.. Enumerable.Range(frames, 9).Select(static i => i * 5 % 8)];
            stopped.Clear();
            reels.Pace = 1 + frames % 3;
            reels.Turn();
            host.Advance(frames * TestHost.FrameTime);
            reels.Rest(symbols, fast: frames % 2 == 0);
            host.Until(() => reels.AtRest, limit: 2);
            Assert.Equal(symbols, reels.Symbols);
            Assert.Equal([0, 1, 2], stopped);
        }
    }

    [Fact]
    public void Each_stops_at_its_time()
    {
        reels.Turn();
        host.Advance(0.5);
        double answered = host.Now;
        reels.Rest(new int[9]);
        List<double> times = [];
        reels.Stopped = _ => times.Add(host.Now - answered);
        host.Until(() => reels.AtRest);
        Assert.Equal([1, 1.2, 1.4], times.Select(static time => Math.Round(time, 1)));
    }

    [Fact]
    public void Without_an_answer_the_old_symbols_come_back()
    {
        reels.Show([1, 2, 3, 4, 5, 6, 7, 0, 1]);
        reels.Turn();
        host.Advance(1);
        reels.Rest();
        host.Until(() => reels.AtRest, limit: 1);
        Assert.Equal([1, 2, 3, 4, 5, 6, 7, 0, 1], reels.Symbols);
    }

    [Fact]
    public void An_odd_or_missing_symbol_costs_its_cell_alone()
    {
        reels.Show(new int[9]);
        reels.Turn();
        reels.Rest([1, -1, 8, 2]);
        host.Until(() => reels.AtRest);
        Assert.Equal([1, 0, 0, 2, 0, 0, 0, 0, 0], reels.Symbols);
    }

    [Theory]
    [InlineData(false, 3.4)]
    [InlineData(true, 0.7)]
    public void A_reel_that_can_bring_the_great_win_lets_one_wait_until_the_player_presses(bool presses, double rests)
    {
        reels.Turn();
        host.Advance(0.4);
        double answered = host.Now;
        reels.Rest([7, 7, 7, 7, 7, 7, 1, 2, 3]);
        if (presses)
        {
            host.Advance(0.2);
            host.ClickAt(new(300, 810));
        }

        host.Until(() => reels.AtRest);
        Assert.InRange(host.Now - answered, rests - 0.4, rests + 0.4);
        Assert.Equal([7, 7, 7, 7, 7, 7, 1, 2, 3], reels.Symbols);
    }

    [Fact]
    public void Hidden_in_mid_turn_they_lie_on_what_was_answered()
    {
        reels.Turn();
        host.Advance(0.4);
        reels.Rest([7, 6, 5, 4, 3, 2, 1, 0, 1]);
        reels.Node.Active = false;
        reels.Node.Active = true;
        Assert.True(reels.AtRest);
        Assert.Equal([7, 6, 5, 4, 3, 2, 1, 0, 1], reels.Symbols);
    }
}
