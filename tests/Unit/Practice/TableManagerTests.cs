/*
 * Checks, with requests sent straight to the practice server, how a player moves between lobby,
 * games and rooms, and which bets are open for a given balance. A location is a dotted path such
 * as Lobby.0.2, which requests lengthen, shorten or change at its last step. The tests compare the
 * session's own path with the path that the server reports, and expect a refused request to leave
 * the player in place.
 */
using Korval.Net;

namespace Korval.Tests.Practice;

public sealed class TableManagerTests() : ServerFixture(1)
{
    [Fact]
    public void A_player_can_move_between_the_lobby_and_the_rooms()
    {
        TestPlayer player = new(server, "maytrang");
        player.EnterGameOrRoom("0");
        // The first "0" names a game and this one a room inside it, so SwitchRoom has a last step
        // to replace.
        player.EnterGameOrRoom("0");
        player.SwitchRoom(2);
        Assert.Equal("Lobby.0.2", player.Session.LocationPath);
        Assert.Equal([("zone", "0", "Phỏm"), ("room", "2", "Lầu Rồng")], ReadPath(player));

        player.LeaveTableOrRoom();
        player.LeaveTableOrRoom();
        player.LeaveTableOrRoom(); // has no effect in the lobby
        Assert.Equal("Lobby", player.Session.LocationPath);
        Assert.Empty(ReadPath(player));

        player.GetRefusal("ENTER_CHILD_PLACE", request => request.WriteAsciiString("caro").WriteString("").WriteByte(0));
        player.EnterGameOrRoom("poker");
        player.GetRefusal("ENTER_SIBLING_PLACE", request => request.WriteAsciiString("3").WriteString("").WriteByte(0));
        Assert.Equal("Lobby.poker", player.Session.LocationPath);
    }

    private static List<(string Type, string Id, string Name)> ReadPath(TestPlayer player)
    {
        IncomingMessage reply = player.Request("GET_CURRENT_PATH");
        return reply.ReadList(place => (place.ReadAsciiString(), place.ReadAsciiString(), place.ReadString()));
    }

    [Theory]
    [InlineData("1", 1_234_567, 200_000)]
    [InlineData("0", 1_234_567, 200_000)]
    [InlineData("poker", 1_234_567, 1_000_000)]
    [InlineData("1", 499, 0)]
    [InlineData("chan", 0, 5_000_000)] // people only watch this game, so all bets are open
    public void Bet_levels_are_open_to_players_with_enough_Gold(string game, long gold, int highestOpenBet)
    {
        TestPlayer player = new(server, "maytrang", gold);
        player.EnterGameOrRoom(game);
        (int Amount, bool IsOpen)[] bets = player.GetBets();
        Assert.Equal((12, 100, 5_000_000), (bets.Length, bets[0].Amount, bets[^1].Amount));
        // If no bet is open, LastOrDefault yields a default tuple with Amount 0, which the row
        // with 499 Gold expects.
        Assert.Equal(highestOpenBet, bets.LastOrDefault(static bet => bet.IsOpen).Amount);
    }
}
