/*
 * Plays seeded series of Phom matches and compares the board on the screen with the one the server
 * reports. The Evening decides when to compare, using IsQuiet to leave out moments with a card in
 * the player's hand being dragged. It passes the snapshot and the rest of the reply to Compare,
 * which checks each group of cards.
 */
using Korval.CardTable;
using Korval.Games.Phom;
using Korval.Net;
using Korval.Tests.SharedTable;

namespace Korval.Tests.Phom;

/// <summary>Match after match against the practice server.</summary>
public sealed class EveningTests : IDisposable
{
    private readonly TestClient client = new(options: new() { RandomSeed = 5 });

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    [Theory]
    [InlineData(1, 3, false)]
    [InlineData(2, 3, true)]
    public void Whatever_a_player_presses_the_evening_goes_on(int seed, int matches, bool faults)
    {
        client.MeetAnUnkindServer(seed);
        client.MoveAway(seed);
        TableVisitor visitor = new(client, "maytrang", PhomGame.Info, PhomGame.Add);
        new Evening(client, visitor) { IsQuiet = _ => !visitor.Hand.IsDragging, CompareBoard = (told, reply) => Compare(visitor, told, reply) }.Play(seed, matches, faults);
    }

    private void Compare(TableVisitor visitor, TableSnapshot told, IncomingMessage reply)
    {
        foreach (CardGroup group in CardGroup.ReadBoard(reply))
        {
            int seat = (group.Slot - told.MySlot + 4) % 4;
            // Null means that the server tells only the number of cards, so the pile is checked by
            // its size: for 10, both 9 and 10 pass.
            if (group.Cards == null)
            {
                Assert.InRange(Host.Find("pile" + seat).Get<HandPile>().Count, group.Count - 1, group.Count); // who begins has one more, told or not
                continue;
            }

            IEnumerable<int> shown = group.Kind == 1
                ? visitor.Hand.Cards.Select(card => card.Code)
                : Host.Find($"player{seat}/{(group.Kind == 2 ? "melds" : "discards")}").Get<CardRow>().Codes;
            // Sorted on both sides, because a player may arrange the hand differently.
            Assert.Equal(group.Cards.Order(), shown.Order());
        }
    }
}
