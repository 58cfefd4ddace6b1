/*
 * Plays whole matches of Phom with seeded random presses and compares the table on the screen with
 * the server's own account of it. The Evening drives a TableVisitor and calls CompareWithServer,
 * which asks for the table data and checks cards, names and gold. The server's slots are turned
 * into seats as the player sees them, with the player at seat 0.
 */
using Korval.CardTable;
using Korval.Games.Phom;
using Korval.Tests.SharedTable;

namespace Korval.Tests.Phom;

/// <summary>Match after match against the practice server.</summary>
public sealed class EveningTests : IDisposable
{
    private readonly TestClient client = new(options: new() { Seed = 5 });

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    [Theory]
    [InlineData(1, 3, false)]
    [InlineData(2, 3, true)]
    public void Whatever_a_player_presses_the_evening_goes_on(int seed, int matches, bool faults)
    {
        client.MeetAnUnkindServer(seed);
        TableVisitor visitor = new(client, "maytrang", PhomGame.Info, PhomGame.Add);
        new Evening(client, visitor) { Looks = (0.8, () => CompareWithServer(visitor)) }.Play(seed, matches, faults);
    }

    // What is seen at a quiet moment is what the server would tell somebody who comes in now.
    private void CompareWithServer(TableVisitor visitor)
    {
        // Without a running match there is nothing to compare, and a card being dragged is not in
        // its final place.
        if (visitor.Table is not { isPlaying: true } table || visitor.Hand.IsDragging)
        {
            return;
        }

        visitor.Ask("GET_TABLE_DATA_EX", request => request.WriteAsciiString(""), reply =>
        {
            // The snapshot must be read before the board, since both come from the same reply.
            TableSnapshot told = TableSnapshot.Read(reply);
            foreach (CardGroup group in told.Playing ? CardGroup.ReadBoard(reply) : [])
            {
                // Adding 4 keeps the remainder from going negative: with MySlot 3, slot 1 gives
                // seat 2.
                int seat = (group.Slot - told.MySlot + 4) % 4;
                IEnumerable<int> shown = (group.Kind, seat) switch
                {
                    (1, 0) => visitor.Hand.Cards.Select(card => card.Code),
                    (1, _) => Enumerable.Repeat(0, Host.Find("pile" + seat).Get<HandPile>().Count),
                    _ => Host.Find($"player{seat}/{(group.Kind == 2 ? "melds" : "discards")}").Get<CardRow>().Codes,
                };
                // Sorted, so only the cards count and not their order. Hidden cards are zeros on
                // both sides, which compares their number.
                Assert.Equal(group.Cards?.Order() ?? Enumerable.Repeat(0, group.Count), shown.Order());
            }

            foreach (SeatPlayer seated in told.Players)
            {
                Seat seat = table.Seats[(seated.slotId - told.MySlot + 4) % 4];
                Assert.Equal((seated.userName, seated.chips), (seat.Player?.userName, seat.Gold));
            }
        });
    }
}
