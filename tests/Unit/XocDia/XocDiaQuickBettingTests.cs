using Korval.CardTable;
using Korval.Games.XocDia;
using Korval.Look;
using Korval.Net;
using Korval.Practice.XocDia;
using Korval.Tests.Practice;
using Korval.Tests.SharedTable;

namespace Korval.Tests.XocDia;

/// <summary>Tests quick clicks in the last seconds of the betting phase over a slow connection.</summary>
public sealed class XocDiaQuickBettingTests : IDisposable
{
    private const int BetSeconds = 20;
    private readonly TestClient client = new();
    private int sentBetCount, refusalCount;

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    /// <summary>Counts the bets that the client sends and the requests that the server refuses.</summary>
    private sealed class RequestCounter(IConnection inner, XocDiaQuickBettingTests test) : TappedLink(inner)
    {
        private static string GetCommandName(byte[] frame) => CommandTable.Standard.GetName(new IncomingMessage(frame).CommandNumber);

        public override void Send(byte[] frame)
        {
            test.sentBetCount += GetCommandName(frame) == "BET" ? 1 : 0;
            base.Send(frame);
        }

        protected override void Arrive(byte[] frame)
        {
            test.refusalCount += GetCommandName(frame) is "BET" or "UNBET" && frame[2] != 0 ? 1 : 0;
            Deliver(frame);
        }
    }

    private TableVisitor SitDown(int seed)
    {
        client.Road = link => new RequestCounter(link, this);
        client.MeetAnUnkindServer(seed);
        client.MoveAway(seed);
        string path = client.Server.TableManager.OpenTable(XocDiaTable.Info, 0).Settings.Path;
        WirePlayer dealer = new(client.Server, "haiau");
        dealer.Ask("ENTER_PLACE", request => request.WriteAsciiString(path).WriteString(""));
        dealer.Ask("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        TableVisitor visitor = new(client, "maytrang", XocDiaGame.Info, XocDiaGame.Add);
        visitor.SitDown(path);
        return visitor;
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void Bets_on_screen_match_the_server_after_quick_clicks(int seed)
    {
        const int MaxClicks = 14;
        Random random = new(seed);
        TableVisitor visitor = SitDown(seed);
        XocDiaControler table = (XocDiaControler)visitor.Table!;
        client.Server.Options.ShouldRefuse = command => command is "BET" or "UNBET" && random.Next(10) == 0;
        for (int match = 0; match < 3; match++)
        {
            Host.Until(() => table.CanBet, 60, "the next bets");
            Host.Advance(BetSeconds - 3 + random.NextDouble());
            client.Panels.Said.Clear();
            (sentBetCount, refusalCount) = (0, 0);
            int gateClickCount = 0;
            for (int i = 0; i < MaxClicks && table.CanBet; i++)
            {
                string name = i == 0 ? "rebet" : random.Next(12) switch { 0 => "unbet", 1 => "betx2", _ => "gate" + random.Next(Gate.Count) };
                if (Host.Find(name).Get<Button>().AcceptsInput)
                {
                    Host.Click(name);
                    gateClickCount += name.StartsWith("gate", StringComparison.Ordinal) ? 1 : 0;
                }

                Host.Advance(0.25 * random.NextDouble());
            }

            Host.Until(() => !table.CanBet, what: "the end of the bets");
            Host.Advance(2.5);
            CompareWithServer(visitor);
            Assert.InRange(sentBetCount, gateClickCount, int.MaxValue); // "rebet" and "betx2" send further bets
            Assert.Equal(refusalCount, client.Panels.Said.Count);
        }
    }

    private void CompareWithServer(TableVisitor visitor) => visitor.Ask("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""), reply =>
    {
        TableSnapshot snapshot = TableSnapshot.Read(reply);
        long[] ownBets = new long[Gate.Count];
        for (int remainingPlayers = reply.ReadByte(); remainingPlayers > 0; remainingPlayers--)
        {
            bool isOwn = reply.ReadByte() == snapshot.MySlot;
            foreach (string[] bet in reply.ReadString().Split(';').Select(bet => bet.Split('-')).Where(_ => isOwn))
            {
                ownBets[int.Parse(bet[1])] += long.Parse(bet[0]);
            }

            reply.ReadByte();
        }

        Assert.Equal(ownBets.Select(static gold => $"{gold:#,#}"), Enumerable.Range(0, Gate.Count).Select(gate => Host.Find($"gate{gate}/own") is { Active: true } ownBetPlate ? ownBetPlate.Get<Label>("gold").Text : ""));
        Assert.Equal(snapshot.Players.Single(player => player.slotId == snapshot.MySlot).chips, Host.Find("purse/amount").Get<CountUp>().Amount);
    });
}
