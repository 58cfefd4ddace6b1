using Korval.MiniGames;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.MiniGames;

/// <summary>A game of one number: what the server answers is the win, 777 is the jackpot.</summary>
public sealed class TurnsTests : IDisposable
{
    private sealed record Spin(int Win);

    private readonly TestClient client = new();
    private readonly List<string> steps = [];
    private readonly Turns<Spin> turns;
    private int stake = 100, asked;
    private Func<int, int> answer = static _ => 5;

    public TurnsTests()
    {
        client.LogIn();
        client.Server.OnPlayer("GUMMY.START", (session, request) =>
        {
            request.ReadInt();
            int win = answer(++asked);
            if (win < 0)
            {
                throw new RefusedException("Bạn không đủ Gold.");
            }

            session.Reply("GUMMY.START", reply => reply.WriteInt(win));
        });
        turns = new()
        {
            Request = () => stake == 0 ? null : new OutgoingRequest("GUMMY.START").WriteInt(stake),
            Read = static message => new(message.ReadInt()),
            Begin = () => steps.Add("begin"),
            Show = Show,
            End = spin => steps.Add(spin == null ? "lost" : "end"),
            AskAfter = 0.5,
            Pause = static _ => 1,
            Stops = static spin => spin.Win == 777,
        };
        Host.Show(new("game", Box.All, turns));
    }

    private TestHost Host => client.Host;

    public void Dispose() => client.Dispose();

    private IEnumerator<Wait> Show(Spin spin)
    {
        yield return 1;
        steps.Add($"win {spin.Win}");
    }

    [Fact]
    public void A_double_press_plays_once_and_an_empty_stake_not_at_all()
    {
        turns.Start();
        turns.Start();
        Host.Advance(3);
        Assert.Equal(["begin", "win 5", "end"], steps);
        stake = 0;
        turns.Start();
        Host.Advance(3);
        Assert.Equal((1, false), (asked, turns.Busy));
    }

    [Theory]
    [InlineData("refused")]
    [InlineData("cut")]
    [InlineData("short")]
    public void A_turn_without_an_answer_gives_the_controls_back_and_ends_the_automatic_play(string fault)
    {
        answer = _ => fault == "refused" ? -1 : 5;
        if (fault == "short")
        {
            client.Server.OnPlayer("GUMMY.START", static (session, _) => session.Reply("GUMMY.START"));
        }

        turns.Automatic = true;
        if (fault == "cut")
        {
            client.Cut();
        }

        Host.Advance(5);
        Assert.Equal(["begin", "lost"], steps);
        Assert.False(turns.Busy || turns.Automatic);
    }

    [Fact]
    public void Automatic_play_goes_on_until_it_is_switched_off_even_in_the_last_pause()
    {
        turns.Automatic = true;
        Host.Advance(1.6 + 2.6 + 0.5); // in the pause after the second turn
        Assert.Equal((2, false), (asked, turns.Busy));
        turns.Automatic = false;
        Host.Advance(10);
        Assert.Equal(2, asked);
    }

    [Fact]
    public void A_jackpot_ends_the_automatic_play()
    {
        answer = static turn => turn == 2 ? 777 : 5;
        turns.Automatic = true;
        Host.Advance(20);
        Assert.Equal((2, false), (asked, turns.Automatic));
    }

    [Fact]
    public void A_window_that_closes_in_the_middle_of_a_turn_finds_its_controls_free_the_next_time()
    {
        turns.Automatic = true;
        Host.Advance(0.8);
        turns.Node.Active = false;
        Assert.Equal("end", steps[^1]);
        turns.Node.Active = true;
        Host.Advance(5);
        Assert.Equal((1, false, false), (asked, turns.Busy, turns.Automatic));
    }
}
