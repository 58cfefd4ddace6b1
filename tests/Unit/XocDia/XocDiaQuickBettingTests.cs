/*
 * Plays three matches against a practice server over a slow connection and checks that the screen
 * and the server agree after a burst of clicks near the end of the betting time. SitDown opens a
 * table, lets a second account sit down first and then brings in the tested player, whose
 * connection runs through RequestCounter. The test clicks at random while the server refuses some
 * requests, then waits for the late replies. CompareWithServer finally reads the table data and
 * compares own bets and balance with the displayed ones. The two counters belong to the test
 * object and are reset for every match.
 */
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
    private sealed class RequestCounter(IConnection inner, XocDiaQuickBettingTests test) : ConnectionWrapper(inner)
    {
        private static string GetCommandName(byte[] frame) => CommandTable.Standard.GetName(new IncomingMessage(frame).CommandNumber);

        public override void Send(byte[] frame)
        {
            test.sentBetCount += GetCommandName(frame) == "BET" ? 1 : 0;
            base.Send(frame);
        }

        protected override void OnFrameReceived(byte[] frame)
        {
            // The third byte of an incoming frame tells whether a request was refused: zero means
            // granted. The pattern covers both command names before the byte is checked, so a
            // granted BET or UNBET adds nothing.
            test.refusalCount += GetCommandName(frame) is "BET" or "UNBET" && frame[2] != 0 ? 1 : 0;
            DeliverToClient(frame);
        }
    }

    private TablePlayer SitDown(int seed)
    {
        // The wrapper has to be set before the player connects, otherwise the requests would not
        // be counted.
        client.WrapConnection = connection => new RequestCounter(connection, this);
        client.UseUnusualServer(seed);
        client.UseSlowConnection(seed);
        string path = client.Server.TableManager.OpenTable(XocDiaTable.Info, 0).Settings.TablePath;
        TestPlayer dealer = new(client.Server, "haiau");
        dealer.Request("ENTER_PLACE", request => request.WriteAsciiString(path).WriteString(""));
        dealer.Request("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        TablePlayer player = new(client, "maytrang", XocDiaGame.Info, XocDiaGame.Add);
        player.SitDown(path);
        return player;
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void Bets_on_screen_match_the_server_after_quick_clicks(int seed)
    {
        // With pauses below 0.25 seconds, 14 clicks take less than 3.5 seconds, so the loop can
        // run up to the end of the betting time.
        const int MaxClicks = 14;
        Random random = new(seed);
        TablePlayer player = SitDown(seed);
        XocDiaControler table = (XocDiaControler)player.Table!;
        // About one in ten of these requests is refused. The same generator also chooses the
        // clicks, so refusals and clicks influence each other's sequence.
        client.Server.Options.ShouldRefuseCommand = command => command is "BET" or "UNBET" && random.Next(10) == 0;
        for (int match = 0; match < 3; match++)
        {
            Host.AdvanceUntil(() => table.CanBet, 60, "the next bets");
            // Waits 17 to 18 seconds, which leaves 2 to 3 seconds of a betting phase of 20
            // seconds.
            Host.Advance(BetSeconds - 3 + random.NextDouble());
            client.Panels.ShownTexts.Clear();
            (sentBetCount, refusalCount) = (0, 0);
            int gateClickCount = 0;
            for (int i = 0; i < MaxClicks && table.CanBet; i++)
            {
                // The first click repeats the earlier bets. After it, one click in twelve
                // withdraws, one doubles and ten choose a gate.
                string name = i == 0 ? "rebet" : random.Next(12) switch { 0 => "unbet", 1 => "betx2", _ => "gate" + random.Next(Gate.Count) };
                if (Host.Find(name).Get<Button>().AcceptsInput)
                {
                    Host.Click(name);
                    gateClickCount += name.StartsWith("gate", StringComparison.Ordinal) ? 1 : 0;
                }

                Host.Advance(0.25 * random.NextDouble());
            }

            Host.AdvanceUntil(() => !table.CanBet, conditionDescription: "the end of the bets");
            // Replies to the last clicks can still be on their way. Comparing earlier would show
            // differences that disappear by themselves.
            Host.Advance(2.5);
            CompareWithServer(player);
            Assert.InRange(sentBetCount, gateClickCount, int.MaxValue); // "rebet" and "betx2" send further bets
            // A refusal must produce exactly one message, neither none nor a repeated one.
            Assert.Equal(refusalCount, client.Panels.ShownTexts.Count);
        }
    }

    private void CompareWithServer(TablePlayer tablePlayer) => tablePlayer.SendUntilGranted("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""), reply =>
    {
        TableSnapshot snapshot = TableSnapshot.Read(reply);
        long[] ownBets = new long[Gate.Count];
        // After the snapshot, the reply contains a slot, a text such as "50000-1;10000-1" and one
        // more byte for each player. All three must be read for other players too, or the next
        // slot would be read from the wrong position.
        for (int remainingPlayers = reply.ReadByte(); remainingPlayers > 0; remainingPlayers--)
        {
            bool isOwn = reply.ReadByte() == snapshot.MySlot;
            foreach (string[] bet in reply.ReadString().Split(';').Select(bet => bet.Split('-')).Where(_ => isOwn))
            {
                // Several bets on the same gate are added up, because the plate on the screen
                // shows only their sum.
                ownBets[int.Parse(bet[1])] += long.Parse(bet[0]);
            }

            reply.ReadByte();
        }

        // The format "#,#" turns 0 into an empty text, which matches the empty text used for a
        // hidden plate, and 60000 into "60,000".
        Assert.Equal(ownBets.Select(static gold => $"{gold:#,#}"), Enumerable.Range(0, Gate.Count).Select(gate => Host.Find($"gate{gate}/own") is { Active: true } ownBetPlate ? ownBetPlate.Get<Label>("gold").Text : ""));
        Assert.Equal(snapshot.Players.Single(player => player.slotId == snapshot.MySlot).chips, Host.Find("purse/amount").Get<CountUp>().Amount);
    });
}
