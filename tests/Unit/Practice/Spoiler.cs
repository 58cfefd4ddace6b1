using Korval.Practice;

namespace Korval.Tests.Practice;

/// <summary>
/// A player who tries to keep the others from playing. They make useless moves, place and remove bets, leave and return, and invite a player
/// who never comes.
/// </summary>
internal sealed class Spoiler
{
    public const string Name = "phaboong";
    private const string InvitedPlayerName = "khongden";
    private readonly string game;
    private readonly Random random;
    private readonly WirePlayer player;

    public Spoiler(PracticeServer server, string game, Random random)
    {
        (this.game, this.random) = (game, random);
        player = new(server, Name);
        WirePlayer invitedPlayer = new(server, InvitedPlayerName);
        invitedPlayer.Go(game);
        invitedPlayer.Go("0");
    }

    public void Act()
    {
        player.Forget();
        if (player.Session.Server.TableManager.TableOf(player.Session) is not { } table)
        {
            player.Join(game);
            player.Ask("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
            player.Try("INVITE", static request => request.WriteAsciiString(InvitedPlayerName));
        }
        else if (random.Next(20) == 0)
        {
            player.GoUp();
        }
        else if (table.SeatOf(player.Account) is { IsPlaying: true, State: "bet" })
        {
            player.Try("UNBET");
            player.Try("BET", request => request.WriteShort(random.Next(1, 100)).WriteByte(random.Next(6)));
        }
        else if (table.SeatOf(player.Account) is { IsPlaying: true } seat && RestlessPlayer.Offered(game, seat.State) is [.., var command])
        {
            player.Try(command, static request => request.WriteLong(0)); // without valid cards or amounts
        }
    }
}
