using Korval.Practice;

namespace Korval.Tests.Practice;

/// <summary>
/// A player who tries to keep the others from playing. They make useless moves, place and remove bets, leave and return, and invite a player
/// who never comes.
/// </summary>
internal sealed class DisruptivePlayer
{
    public const string Name = "phaboong";
    private const string InvitedPlayerName = "khongden";
    private readonly string game;
    private readonly Random random;
    private readonly TestPlayer player;

    public DisruptivePlayer(PracticeServer server, string game, Random random)
    {
        (this.game, this.random) = (game, random);
        player = new(server, Name);
        TestPlayer invitedPlayer = new(server, InvitedPlayerName);
        invitedPlayer.EnterGameOrRoom(game);
        invitedPlayer.EnterGameOrRoom("0");
    }

    public void DisruptTable()
    {
        player.ClearReceived();
        if (player.Session.Server.TableManager.TableOf(player.Session) is not { } table)
        {
            player.JoinTable(game);
            player.Request("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
            player.TryRequest("INVITE", static request => request.WriteAsciiString(InvitedPlayerName));
        }
        else if (random.Next(20) == 0)
        {
            player.LeaveTableOrRoom();
        }
        else if (table.SeatOf(player.Account) is { IsPlaying: true, State: "bet" })
        {
            player.TryRequest("UNBET");
            player.TryRequest("BET", request => request.WriteShort(random.Next(1, 100)).WriteByte(random.Next(6)));
        }
        else if (table.SeatOf(player.Account) is { IsPlaying: true } seat && RandomCardPlayer.GetCommands(game, seat.State) is [.., var command])
        {
            player.TryRequest(command, static request => request.WriteLong(0)); // without valid cards or amounts
        }
    }
}
