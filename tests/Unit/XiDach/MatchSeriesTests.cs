/*
 * Plays series of Xì Dách matches through a scripted visitor and checks the cards on the client's
 * table against snapshots of the server. Evening runs the matches and gets two hooks: one tells
 * whether the card queue is at rest, the other compares the hands.
 */
using Korval.CardTable;
using Korval.Games.XiDach;
using Korval.Net;
using Korval.Tests.SharedTable;

namespace Korval.Tests.XiDach;

/// <summary>Match after match against the practice server.</summary>
public sealed class EveningTests : IDisposable
{
    private readonly TestClient client = new(options: new() { RandomSeed = 5 });

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    [Theory]
    [InlineData(1, 5, false)]
    [InlineData(2, 5, true)]
    public void Whatever_a_player_presses_the_evening_goes_on(int seed, int matches, bool faults)
    {
        client.MeetAnUnkindServer(seed);
        client.MoveAway(seed);
        TableVisitor visitor = new(client, "maytrang", XiDachGame.Info, XiDachGame.Add);
        new Evening(client, visitor)
        {
            Settles = 1.5,
            IsQuiet = static table => !table.Node.Get<CardActionQueue>().IsBusy,
            CompareBoard = Compare,
        }.Play(seed, matches, faults);
    }

    private void Compare(TableSnapshot told, IncomingMessage reply)
    {
        foreach ((int slot, List<int> cards) in reply.ReadList(ReadHand))
        {
            // The remainder is taken before the text is joined: slot 1 seen from slot 4 gives
            // "cards3".
            Assert.Equal(cards, Host.Find("cards" + (slot - told.MySlot + 6) % 6).Get<CardRow>().Codes);
        }
    }

    private static (int Slot, List<int> Cards) ReadHand(IncomingMessage row)
    {
        (int, List<int>) hand = (row.ReadByte(), row.ReadByteList());
        // Skips three texts so that the next row starts at its slot.
        row.ReadAsciiString();
        row.ReadAsciiString();
        row.ReadAsciiString();
        return hand;
    }
}
