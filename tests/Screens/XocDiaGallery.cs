/*
 * Builds the test scenes of the Xoc Dia betting table, seen by a player, by the dealer and by a
 * spectator. ShowBetting opens a table, starts a match and places the shared list of bets; the
 * selling, reveal and payment scenes continue from that state. SendResult plays the same bets
 * through the practice game's Match to get each player's win, so the amounts follow its rules
 * instead of being typed in. The host's time advances only where a script says so, and those waits
 * choose the moment that a scene shows.
 */
using Korval.Boot.Overlays;
using Korval.Common;
using Korval.Kit;
using Korval.Practice.XocDia;
using static Korval.Engine.Box;

namespace Korval.Screens;

internal static class XocDiaGallery
{
    /// <summary>
    /// Each entry is a slot and a text of amount and gate: "160000-4" puts 160,000 on gate 4. A
    /// slot may bet on the same gate twice, as slot 2 does on gate 1. Slot 4 has no bets because it
    /// is the dealer unless the local player is.
    /// </summary>
    private static readonly (int, string)[] placedBets =
    [
        (0, "50000-0"), (0, "100000-0"), (0, "50000-4"), (1, "200000-0"), (2, "10000-1"), (3, "100000-1"), (3, "50000-2"), (5, "200000-1"), (5, "10000-3"),
        (5, "50000-0"), (6, "50000-1"), (6, "10000-2"), (6, "200000-5"), (1, "160000-4"), (2, "200000-5"), (6, "200000-0"), (3, "10000-0"), (2, "10000-1"),
    ];

    public static readonly GalleryEntry[] Entries =
    [
        new("xocdia-wait", client => new XocDiaScript(client).Script.SetTurn(-2, 6)),
        new("xocdia-shake", client => ShowShaking(client, 2.02)),
        new("xocdia-bet", client =>
        {
            XocDiaScript table = ShowBetting(client);
            table.SendSideBet(1, 6, 5, 1);
            table.SendSideBet(2, 5, 2, 0);
            client.Host.Click("chip1");
            client.Host.Click("ask4");
            client.Host.Advance(0.5);
            // The drag starts 150 to the left of the slider's centre, so it needs the side bet
            // panel that the click on "ask4" brings up.
            client.Host.Drag(TestHost.GetCentre(client.Host.Find("side bet/slider")) - new System.Numerics.Vector2(150, 0), new(1170, 632));
            client.Session.UnreadPrivateMessagesChanged.Raise(2);
            client.Host.Advance(0.5);
        }),
        new("xocdia-bet-sent", client =>
        {
            // The handler takes the bet and answers nothing, so the scene stays at the point where
            // bets are sent but not confirmed.
            client.Server.OnPlayerCommand("BET", static (_, _) => { });
            ShowBetting(client);
            client.Host.Click("gate1");
            client.Host.Click("gate5");
            client.Host.Click("chip1");
            client.Host.Advance(0.2);
        }),
        new("xocdia-dealer", client =>
        {
            ShowDealerSellingBets(client, isDealer: true);
            // The chat goes straight to the open table through the registry, so the table has to
            // exist by now.
            client.Host.Engine.Get<GameRegistry>().Table!.showChatPanels("Ngoc Anh", "Bán chẵn đi!", "");
            client.Host.Advance(1.6);
        }),
        new("xocdia-dealer-wait", client =>
        {
            XocDiaScript table = OpenTable(client, isDealer: true);
            table.EndMatch();
            table.Script.SetTurn(-2, 6);
            client.Host.Advance(0.5);
        }),
        new("xocdia-dealer-bet", client =>
        {
            XocDiaScript table = OpenTable(client, isDealer: true);
            table.StartMatch();
            table.EnterState("bet", 18);
            client.Host.Advance(0.5);
        }),
        new("xocdia-buy", client =>
        {
            XocDiaScript table = ShowDealerSellingBets(client);
            client.Host.Advance(1.5);
            // Slot 4, the dealer, offers gate 0 for sale before the buying phase begins.
            table.SetTextAttribute(4, "sell_gate", "0");
            client.Host.Advance(1);
            table.EnterState("buyGate", 10);
            client.Host.Advance(1);
        }),
        new("xocdia-open", client => RevealResult(client, 4, 0.66)),
        new("xocdia-result", client => ShowPayments(client, 5.7)),
        new("xocdia-over", client =>
        {
            // The payments get 8.5 seconds to play before the match ends; "xocdia-result" stops
            // the same sequence at 5.7.
            ShowPayments(client, 8.5).EndMatch();
            client.Host.Advance(1.2);
        }),
        new("xocdia-talk", client =>
        {
            ShowBetting(client);
            ICardTable table = client.Host.Engine.Get<GameRegistry>().Table!;
            foreach (ScriptedPlayer player in XocDiaScript.SevenPlayers)
            {
                table.showChatPanels(player.Name, player.Slot % 2 == 0 ? "Chẵn đi các bạn ơi!" : "Lẻ", "");
            }

            client.Host.Advance(0.6);
        }),
        new("xocdia-banner", client =>
        {
            ShowBetting(client);
            // The overlays have to be added to the engine before the banner can be shown on them.
            OverlayScreens.Add(client.Host.Engine);
            OverlayGallery.ShowJackpotBanner(client);
        }),
        new("xocdia-notes", client =>
        {
            XocDiaScript table = ShowBetting(client);
            foreach (int slot in (int[])[1, 2, 3, 5, 6])
            {
                // Slots 0 and 4, the local player and the dealer, are left out. The last argument
                // alternates between 1 for odd slots and 0 for even ones.
                table.SendSideBet(2, slot, 20, slot % 2);
            }

            client.Host.Advance(0.6);
        }),
        new("xocdia-buyers", client =>
        {
            XocDiaScript table = ShowDealerSellingBets(client);
            table.SetTextAttribute(4, "sell_gate", "0");
            // The buyer marked here must be the buyerSlot passed below, or the table and the
            // calculated wins would disagree.
            table.SetTextAttribute(1, "buy_gate");
            SendResult(table, 2, buyerSlot: 1);
            client.Host.Advance(5.6);
        }),
        new("xocdia-watch", client =>
        {
            // A spectator joins while bets are already down. Each text is a slot, a space and its
            // bets separated by semicolons, so slot 1 has 50,000 on gate 0 and 200,000 on gate 1.
            XocDiaScript table = new(client, mySlot: -1, state: "viewTable", placedBets: ["1 50000-0;200000-1", "5 10000-3"]);
            table.EnterState("bet", 12);
            client.Host.Advance(1);
        }),
        new("xocdia-rich", client =>
        {
            XocDiaScript table = new(client, bet: 5_000_000, players: [.. XocDiaScript.SevenPlayers.Select(static player => player with { Gold = 999_999_999_999 })]);
            table.StartMatch();
            table.EnterState("bet", 18);
            foreach (int gate in Enumerable.Range(0, 6))
            {
                // Tests wide numbers: 9,100,000,000 is beyond the range of an int, and slot 1
                // places it on all six gates.
                table.PlaceBets((0, $"100000000-{gate}"), (1, $"9100000000-{gate}"));
            }

            client.Host.Advance(1.5);
        }),
        new("xocdia-rules", client =>
        {
            OpenTable(client);
            client.Host.Click("help");
            client.Host.Advance(0.5);
        }),
        new("xocdia-rules-dealer", client =>
        {
            OpenTable(client);
            client.Host.Click("help");
            client.Host.Advance(0.5);
            client.Host.Click("rules/tab1");
            client.Host.Advance(0.5);
        }),
        new("xocdia-film-bet", client => ShowBetting(client).PlaceBets((1, "160000-0"), (6, "50000-5")), Film: new(0.8)),
        new("xocdia-film-shake", client => ShowShaking(client, 0.7), Film: new(0.75, OnCanvas(603, 80, 500, 400))),
        new("xocdia-film-scale", client => ShowDealerSellingBets(client), Film: new(1.4, OnCanvas(653, 420, 400, 300))),
        new("xocdia-film-open", client => RevealResult(client, 3, 0), Film: new(1.5)),
        new("xocdia-film-pay", client => ShowPayments(client, 2.9), Film: new(3.6)),
        new("xocdia-film-close", client => ShowPayments(client, 8.5).EndMatch(), Film: new(2.2, OnCanvas(453, 0, 800, 480))),
    ];

    /// <summary>
    /// Exactly one player owns the table: slot 0 if the local player deals, otherwise slot 4.
    /// </summary>
    private static XocDiaScript OpenTable(TestClient client, bool isDealer = false) =>
        new(client, players: [.. XocDiaScript.SevenPlayers.Select(player => player with { IsTableOwner = player.Slot == (isDealer ? 0 : 4) })]);

    /// <summary>
    /// The wait counts from the start of the shake, so it picks the point of the animation where
    /// the scene stops or a film begins.
    /// </summary>
    private static void ShowShaking(TestClient client, double waitSeconds)
    {
        XocDiaScript table = OpenTable(client);
        table.StartMatch();
        table.EnterState("shake");
        client.Host.Advance(waitSeconds);
    }

    private static XocDiaScript ShowBetting(TestClient client, bool isDealer = false)
    {
        XocDiaScript table = OpenTable(client, isDealer);
        table.StartMatch();
        table.EnterState("bet", 18);
        table.PlaceBets(placedBets);
        // Takes the bets of each slot off its gold. Slot 0 placed 50,000, 100,000 and 50,000, so
        // its change is -200,000; a slot without bets gets 0.
        SendBalances(table, static slot => -placedBets.Where(bet => bet.Item1 == slot).Sum(static bet => long.Parse(bet.Item2.Split('-')[0])));
        client.Host.Advance(1);
        return table;
    }

    // Sends the new balance of each player, as the server does after the bets and after the result.
    private static void SendBalances(XocDiaScript table, Func<int, long> getGoldChange)
    {
        foreach (ScriptedPlayer player in XocDiaScript.SevenPlayers)
        {
            // The local player is addressed as -1 instead of slot 0. The change is added to the
            // starting gold, not to the balance sent last, so callers must pass the total change
            // since the match began.
            table.Table.balanceChanged(player.Slot == 0 ? -1 : player.Slot, player.Gold + getGoldChange(player.Slot), 0);
        }
    }

    private static XocDiaScript ShowDealerSellingBets(TestClient client, bool isDealer = false)
    {
        XocDiaScript table = ShowBetting(client, isDealer);
        table.EnterState("sellGate", 12);
        return table;
    }

    /// <summary>
    /// The wait starts when the result is sent, so 0 leaves the whole opening for a film.
    /// </summary>
    private static void RevealResult(TestClient client, int redCount, double waitSeconds)
    {
        SendResult(ShowBetting(client), redCount);
        client.Host.Advance(waitSeconds);
    }

    /// <summary>
    /// Returns the table so that a caller can go on to end the match.
    /// </summary>
    private static XocDiaScript ShowPayments(TestClient client, double waitSeconds)
    {
        XocDiaScript table = ShowBetting(client);
        SendResult(table, 4);
        client.Host.Advance(waitSeconds);
        return table;
    }

    /// <summary>
    /// Needs a table that already shows the shared bets. A buyerSlot of -1 means that no gate is
    /// sold.
    /// </summary>
    private static void SendResult(XocDiaScript table, int redCount, int buyerSlot = -1)
    {
        // The dealer is fixed at slot 4, so this works only for tables opened with isDealer false,
        // as all the callers here do.
        Match match = new(dealer: 4);
        foreach ((int slot, string bet) in placedBets)
        {
            string[] parts = bet.Split('-');
            // The text holds the amount first and the gate second, while Bet takes the gate first,
            // so the parts swap places.
            match.Bet(slot, int.Parse(parts[1]), long.Parse(parts[0]));
        }

        if (buyerSlot >= 0)
        {
            // The gate has to be on sale before the buyer can take it over.
            match.SellGate(Match.EvenGate);
            match.BuyGate(buyerSlot);
        }

        IReadOnlyDictionary<int, long> netWins = match.CalculateNetWins(redCount);
        // The result carries wins as int, so the shared bets must stay small enough for each net
        // win to fit.
        table.SendResult(redCount, [.. netWins.Select(static change => (change.Key, (int)change.Value))]);
        // Replaces the balances sent after the bets with starting gold plus net win. A slot
        // missing from the result counts as 0 and returns to its starting gold.
        SendBalances(table, slot => netWins.GetValueOrDefault(slot));
    }
}
