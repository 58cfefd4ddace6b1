/*
 * Presses bet buttons at random in the last seconds of a bet phase and checks that the table still
 * agrees with the server. SitDown routes the client's link through a Counter, seats a second
 * account and then the visitor. The test resets the two counters in each match, and Counter raises
 * them as frames pass. Once the phase has closed, Compare asks the server for the table and checks
 * the player's own bets and purse against it.
 */
using Korval.CardTable;
using Korval.Games.XocDia;
using Korval.Look;
using Korval.Net;
using Korval.Practice.XocDia;
using Korval.Tests.Practice;
using Korval.Tests.SharedTable;

namespace Korval.Tests.XocDia;

/// <summary>A player who is far from the server and presses quickly in the last seconds before the gates close.</summary>
public sealed class HasteTests : IDisposable
{
    private const int BetSeconds = 20;
    private readonly TestClient client = new();
    private int sent, refused;

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    /// <summary>Counts what the server hears of bets and what it refuses.</summary>
    private sealed class Counter(IConnection inner, HasteTests test) : TappedLink(inner)
    {
        private static string NameOf(byte[] frame) => CommandTable.Standard.GetName(new IncomingMessage(frame).CommandNumber);

        public override void Send(byte[] frame)
        {
            // Counted before the frame goes on, so a bet that the server then refuses is in this
            // number too.
            test.sent += NameOf(frame) == "BET" ? 1 : 0;
            base.Send(frame);
        }

        protected override void Arrive(byte[] frame)
        {
            // The pattern takes both names before the && applies, so a frame counts when it is a
            // BET or an UNBET and its third byte is not 0.
            test.refused += NameOf(frame) is "BET" or "UNBET" && frame[2] != 0 ? 1 : 0;
            Deliver(frame);
        }
    }

    private TableVisitor SitDown(int seed)
    {
        client.Road = link => new Counter(link, this);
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
    public void What_lies_there_is_what_the_server_has_and_what_it_refuses_is_told(int seed)
    {
        const int Presses = 14;
        Random dice = new(seed);
        TableVisitor visitor = SitDown(seed);
        XocDiaControler table = (XocDiaControler)visitor.Table!;
        client.Server.Options.ShouldRefuse = command => command is "BET" or "UNBET" && dice.Next(10) == 0;
        for (int match = 0; match < 3; match++)
        {
            Host.Until(() => table.CanBet, 60, "the next bets");
            // The phase lasts 20 seconds, so advancing 17 to 18 leaves two to three. The presses
            // that follow, with pauses of up to a quarter second, can run into the closing.
            Host.Advance(BetSeconds - 3 + dice.NextDouble());
            client.Panels.Said.Clear();
            (sent, refused) = (0, 0);
            int laid = 0;
            for (int i = 0; i < Presses && table.CanBet; i++)
            {
                // The first press is "rebet". After that one in twelve is "unbet", one in twelve
                // "betx2", and the other ten pick a gate.
                string name = i == 0 ? "rebet" : dice.Next(12) switch { 0 => "unbet", 1 => "betx2", _ => "gate" + dice.Next(Gate.Count) };
                if (Host.Find(name).Get<Button>().AcceptsInput)
                {
                    Host.Click(name);
                    laid += name.StartsWith("gate", StringComparison.Ordinal) ? 1 : 0;
                }

                Host.Advance(0.25 * dice.NextDouble());
            }

            Host.Until(() => !table.CanBet, what: "the end of the bets");
            Host.Advance(2.5);
            Compare(visitor);
            Assert.InRange(sent, laid, int.MaxValue); // some are sent by "rebet" and "betx2"
            Assert.Equal(refused, client.Panels.Said.Count);
        }
    }

    private void Compare(TableVisitor visitor) => visitor.Ask("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""), reply =>
    {
        TableSnapshot told = TableSnapshot.Read(reply);
        long[] own = new long[Gate.Count];
        for (int players = reply.ReadByte(); players > 0; players--)
        {
            bool isOwn = reply.ReadByte() == told.MySlot;
            // The text is read for everybody, since the reader has to move on to the next player;
            // the filter then keeps only the own bets.
            foreach (string[] bet in reply.ReadString().Split(';').Select(bet => bet.Split('-')).Where(_ => isOwn))
            {
                own[int.Parse(bet[1])] += long.Parse(bet[0]);
            }

            reply.ReadByte();
        }

        // With "#,#" a sum of 0 becomes an empty text, which matches the empty text taken for a
        // gate whose own sum is hidden.
        Assert.Equal(own.Select(static gold => $"{gold:#,#}"), Enumerable.Range(0, Gate.Count).Select(gate => Host.Find($"gate{gate}/own") is { Active: true } sum ? sum.Get<Label>("gold").Text : ""));
        Assert.Equal(told.Players.Single(player => player.slotId == told.MySlot).chips, Host.Find("purse/amount").Get<CountUp>().Amount);
    });
}
