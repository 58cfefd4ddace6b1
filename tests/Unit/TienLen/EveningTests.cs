/*
 * Lets simulated visitors play whole matches against the practice server and checks that client
 * and server still agree. One test hands a single visitor to Evening, which compares the board
 * through Compare; the other steps two clients on one server frame by frame and compares the
 * balances. Fixed seeds choose the course of play.
 */
using Korval.CardTable;
using Korval.Net;
using Korval.Tests.SharedTable;

namespace Korval.Tests.TienLen;

/// <summary>Match after match against the practice server.</summary>
public sealed class EveningTests : IDisposable
{
    private readonly TestClient client = new(options: new() { RandomSeed = 5 });

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    [Theory]
    [InlineData(1, 10, false)]
    [InlineData(2, 10, true)]
    [InlineData(3, 5, false, true)]
    public void Whatever_a_player_presses_the_evening_goes_on(int seed, int matches, bool faults, bool secondBoard = false)
    {
        client.MeetAnUnkindServer(seed);
        client.MoveAway(seed);
        Visitor visitor = new(client, "maytrang", secondBoard);
        // A drag holds back plays that arrive meanwhile, so the board is compared only while no
        // card is being dragged.
        new Evening(client, visitor) { IsQuiet = _ => !visitor.Hand.IsDragging, CompareBoard = (told, reply) => Compare(visitor, told, reply) }.Play(seed, matches, faults);
    }

    /// <summary>
    /// The own cards are compared sorted, because the player may have rearranged them; of the
    /// others only the number is known. Groups with a negative slot belong to no player and are
    /// passed over.
    /// </summary>
    private void Compare(Visitor visitor, TableSnapshot told, IncomingMessage reply)
    {
        foreach (CardGroup group in CardGroup.ReadBoard(reply))
        {
            if (group.Slot == told.MySlot)
            {
                Assert.Equal(group.Cards!.Order(), visitor.Hand.Cards.Select(card => card.Code).Order());
            }
            else if (group.Slot >= 0)
            {
                // Piles are numbered from the own seat: with own slot 3, slot 0 gives (0 - 3 + 4)
                // % 4 = 1. Adding 4 keeps the remainder from turning negative.
                Assert.Equal(group.Count, Host.Find("pile" + (group.Slot - told.MySlot + 4) % 4).Get<HandPile>().Count);
            }
        }
    }

    [Fact]
    public void Two_players_and_two_bots_agree_on_every_balance()
    {
        using TestClient second = new(client.Server);
        // The second client runs its frame whenever the first begins one, so advancing Host moves
        // both.
        Host.FrameBegins += _ => second.Host.Frame();
        client.MeetAnUnkindServer(1);
        client.MoveAway(1);
        second.MeetAnUnkindServer(2);
        Visitor[] players = [new(client, "maytrang"), new(second, "haiau")];
        players[0].SitDown();
        players[1].SitDown(client.Link!.Session!.Path);

        // Each step of a player yields the seconds to wait before the next one; next holds the
        // time when that step is due.
        IEnumerator<double>[] minds = [.. players.Select(player => player.Play().GetEnumerator())];
        double[] next = new double[2];
        bool playing = false;
        for (int matches = 0; matches < 5;)
        {
            Host.Frame();
            for (int i = 0; i < minds.Length; i++)
            {
                if (Host.Now >= next[i] && minds[i].MoveNext())
                {
                    next[i] = Host.Now + minds[i].Current;
                }
            }

            if (players[0].Table!.isPlaying != playing)
            {
                playing = !playing;
                // A match counts when it ends, that is when playing turns back to false.
                matches += playing ? 0 : 1;
                Assert.True(Host.Now < 3600, "The matches do not end.");
            }
        }

        // Gives the last balances time to reach both clients.
        Host.Advance(3);
        Assert.Equal(client.Account!.Gold, client.Session.chipBalance);
        Assert.Equal(second.Account!.Gold, second.Session.chipBalance);
        Assert.Equal(Balances(players[0]), Balances(players[1]));
        Assert.Equal(4, Balances(players[0]).Count);
    }

    /// <summary>
    /// Sorted by name, so that two clients which seat the same players differently still compare as
    /// equal.
    /// </summary>
    private static SortedDictionary<string, long> Balances(Visitor player) =>
        new(player.Table!.Seats.Where(seat => seat.Player != null).ToDictionary(seat => seat.Player!.userName, seat => seat.Gold));
}
