using Korval.Practice;

namespace Korval.Tests.Practice;

/// <summary>
/// Somebody who does not want to win, only to keep the others from playing. He presses what leads nowhere, bets and takes back, comes
/// and goes, and invites somebody who never comes.
/// </summary>
internal sealed class Spoiler
{
    public const string Name = "phaboong";
    private const string Accomplice = "khongden";
    private readonly string game;
    private readonly Random random;
    private readonly WirePlayer client;

    public Spoiler(PracticeServer server, string game, Random random)
    {
        (this.game, this.random) = (game, random);
        client = new(server, Name);
        WirePlayer accomplice = new(server, Accomplice);
        accomplice.Go(game);
        accomplice.Go("0");
    }

    public void Act()
    {
        client.Forget();
        if (client.Session.Server.TableManager.TableOf(client.Session) is not { } table)
        {
            client.Join(game);
            client.Ask("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
            client.Try("INVITE", static request => request.WriteAsciiString(Accomplice));
        }
        else if (random.Next(20) == 0)
        {
            client.GoUp();
        }
        else if (table.SeatOf(client.Account) is { IsPlaying: true, State: "bet" })
        {
            client.Try("UNBET");
            client.Try("BET", request => request.WriteShort(random.Next(1, 100)).WriteByte(random.Next(6)));
        }
        else if (table.SeatOf(client.Account) is { IsPlaying: true } seat && RestlessPlayer.Offered(game, seat.State) is [.., var command])
        {
            client.Try(command, static request => request.WriteLong(0)); // no cards, no Gold
        }
    }
}
