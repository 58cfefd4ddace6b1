/*
 * Checks autoplay, jackpots, balance, history and bets in the slots that open as windows. Most
 * tests open a SlotWindow, which logs in, answers each spin with a prepared reply and records the
 * bets it receives. They click controls by path, advance the host's time and compare the recorded
 * bets or the shown texts. Several send messages from the server during a spin, to prove that the
 * window holds back anything that would tell the result early.
 */
using Korval.Common;
using Korval.MiniGames;
using Korval.Net;

namespace Korval.Tests.Reels;

/// <summary>Tests for behaviour that all slots in windows have in common.</summary>
public sealed class SmallSlotTests
{
    /// <summary>For each game, its spin command and a reply with a big win or jackpot.</summary>
    private static readonly Dictionary<string, (string SpinCommand, Action<OutgoingRequest, bool> WriteReply)> winsByGame = new()
    {
        ["war"] = ("GUMMY.START", static (reply, jackpot) => reply.WriteString("a-a-a").WriteInt(5_000).WriteString("0-1-2").WriteBool(!jackpot).WriteBool(jackpot)),
        ["hoaqua"] = ("KEOHOLO.START", static (reply, jackpot) => reply.WriteInt(0).WriteInt(0).WriteInt(5_000).WriteInt(0).WriteBool(!jackpot).WriteBool(jackpot)),
        ["autochess"] = ("PIGS.START", static (reply, jackpot) => reply.WriteByte(0).WriteByte(0).WriteInt(5_000).WriteByte(0).WriteBool(!jackpot).WriteBool(jackpot)),
    };

    /// <summary>
    /// Only "autochess" sends its lines. SlotWindow must know this, because it reads them before
    /// the key and would otherwise misread the request.
    /// </summary>
    private static SlotWindow Open(string key, bool isJackpot = false) => new(key, winsByGame[key].SpinCommand, reply => winsByGame[key].WriteReply(reply, isJackpot), sendsLines: key == "autochess");

    [Theory]
    [InlineData("war")]
    [InlineData("hoaqua")]
    [InlineData("autochess")]
    public void Autoplay_can_be_stopped_during_a_big_win(string key)
    {
        using SlotWindow slot = Open(key);
        slot.Click("automatic");
        slot.Host.AdvanceUntil(() => slot["win"].Active);
        // The second click turns autoplay off while the win is showing. The nine seconds that
        // follow leave time for another spin, which would raise the count to 2.
        slot.Click("automatic", 9);
        Assert.Equal((false, 1), (slot.IsAutoplayOn, slot.Bets.Count));
    }

    [Fact]
    public void A_jackpot_ends_autoplay_when_the_reels_have_stopped()
    {
        using SlotWindow slot = Open("war", isJackpot: true);
        slot.Click("automatic");
        slot.Host.AdvanceUntil(() => slot.Bets.Count == 1);
        while (!slot.Reels.IsStopped)
        {
            Assert.True(slot.IsAutoplayOn); // stopping earlier would reveal the jackpot
            // Advancing by single frames checks autoplay at each moment until the reels rest.
            slot.Host.RunFrame();
        }

        slot.Host.AdvanceUntil(() => !slot.IsAutoplayOn, maxSeconds: 0.1);
        slot.Host.Advance(20);
        // Twenty more seconds without a second bet show that autoplay has really ended and not
        // just changed its look.
        Assert.Equal([100], slot.Bets);
    }

    [Fact]
    public void The_players_own_jackpot_is_announced_after_the_reels_stop()
    {
        using SlotWindow slot = Open("autochess", isJackpot: true);
        int jackpotBefore = GetShownJackpot();
        slot.Host.AdvanceUntil(() => GetShownJackpot() != jackpotBefore, maxSeconds: 5, conditionDescription: "a new jackpot amount from the server");
        slot.Click("spin", 0.6);
        // The new amount of 7 is far below the shown one, as after a jackpot has been paid, so
        // showing it would give the win away.
        slot.Client.Connection!.Session!.SendEvent("MINIGAME.POT_CHANGED", static message => message.WriteByte(0).WriteByte(1).WriteString("autochess").WriteByte(1).WriteInt(100).WriteInt(7));
        slot.Client.Server.Broadcast("NOTIFY_ALL", message => message.WriteByte(0).WriteString(slot.Client.Session.ShownName).WriteString("100").WriteString("5,000").WriteString("Auto Chess"));
        slot.Host.Advance(0.6);
        // About 1.2 seconds have passed since the click. The checks below mean something only
        // while the reels still turn.
        Assert.False(slot.Reels.IsStopped);
        // The shown amount may keep rising during the spin, so the test only demands that it has
        // not fallen.
        Assert.True(GetShownJackpot() >= jackpotBefore);
        Assert.NotEqual(7, slot.Host.Engine.Get<Jackpots>().GetAmount("autochess", 100)); // other displays of the jackpot do not show the new amount yet either
        Assert.Null(slot.Host.Root.Find("banner"));
        slot.Host.AdvanceUntil(() => GetShownJackpot() == 7, maxSeconds: 2.5);
        Assert.True(slot.Reels.IsStopped);
        Assert.NotNull(slot.Host.Root.Find("banner"));

        // The label groups digits with commas, which int.Parse would reject here: "5,000" becomes
        // 5000.
        int GetShownJackpot() => int.Parse(slot.GetText("pot/amount").Replace(",", ""));
    }

    [Fact]
    public void The_history_does_not_reveal_the_result_while_the_reels_spin()
    {
        using SlotWindow slot = Open("war");
        int historyRequestCount = 0;
        slot.Client.Games.OpenWindow("taixiu");
        slot.Host.Advance(0.5);
        // The dice game now holds back the balance as well, until this routine is stopped. The
        // slot's own delay ends with its reels, so the two can be told apart.
        Routine diceBalanceDelay = slot.Host.Root.FindAll<MiniGame>().First(static game => game.Key == "taixiu").DelayBalance();
        slot.Client.Server.OnPlayerCommand("MATCH.HISTORY", (player, _) =>
        {
            historyRequestCount++;
            player.Reply("MATCH.HISTORY", static reply => reply.WriteByte(1).WriteLong(7).WriteString("").WriteString("").WriteString("100").WriteString("-100").WriteString("7654321"));
        });
        slot.Click("spin", 0.3);
        // The click during the spin is not lost: the history is requested once the reels rest.
        slot.Click("history button", 0.3);
        Assert.Equal((0, false), (historyRequestCount, slot.Reels.IsStopped));
        slot.Host.AdvanceUntil(() => historyRequestCount == 1);
        Assert.True(slot.Reels.IsStopped);
        slot.Host.Advance(0.5);
        Assert.Equal((true, false), (IsTextShown("-100"), IsTextShown("7,654,321"))); // the balance also contains the result of the dice game, which is not shown yet
        diceBalanceDelay.Stop();
        slot.Host.Advance(0.5);
        Assert.True(IsTextShown("7,654,321"));

        bool IsTextShown(string text) => slot.Host.Root.FindAll<Label>().Any(label => label.Text == text);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_new_win_is_added_to_the_available_gold_only_once(bool sendsBalanceFirst)
    {
        using SlotWindow slot = Open("war");
        // Sets the balance to exactly 3,000, whatever it was. From 10,000 this pays -7,000.
        Pay(3_000 - slot.Client.Session.chipBalance);
        // The original writer must be kept in a variable. Reading slot.WriteReply inside the new
        // one would call itself without end.
        Action<OutgoingRequest> writeWin = slot.WriteReply;
        slot.WriteReply = reply =>
        {
            writeWin(reply);
            if (sendsBalanceFirst)
            {
                // The payment happens while the reply is still being written, so the new balance
                // is sent first.
                Pay(5_000);
            }
            else
            {
                // A delay of 0 on the server's clock postpones the payment until after this reply.
                slot.Client.Server.Clock.After(0, () => Pay(5_000));
            }
        };
        slot.Click("spin", 12);
        slot.Click("bets/tab2");
        slot.Click("spin", 2);
        // Counted once, the win gives 3,000 + 5,000 = 8,000, too little for the third bet. Counted
        // twice, it would give 13,000 and the second spin would go through.
        Assert.Equal([100], slot.Bets); // the second spin would cost 10,000, which is more than the player has

        void Pay(long gold) => slot.Client.Server.Cashier.Pay(slot.Client.Account!, gold);
    }

    [Theory]
    [InlineData(2)]
    [InlineData(4)]
    public void Each_bet_offered_by_the_server_has_a_tab(int betCount)
    {
        using SlotWindow slot = Open("war");
        // Offers 100, 200 and so on: four bets end at 400, on "tab3".
        slot.Client.Server.OnPlayerCommand("GUMMY.GET_INFO", (player, _) => player.Reply("GUMMY.GET_INFO", reply => reply.WriteList([.. Enumerable.Range(1, betCount)], static (row, i) => row.WriteInt(100 * i))));
        // The window already loaded its bets when the slot was created. Closing and opening it
        // makes it ask again and get the new answer.
        slot.Click("close", 0.5);
        slot.Open();
        slot.Click($"bets/tab{betCount - 1}");
        slot.Click("spin", 1);
        Assert.Equal([100 * betCount], slot.Bets);
        // Only active tabs count, since the row may hold hidden ones.
        Assert.Equal(betCount, slot["bets"].Children.Count(static tab => tab.Active));
    }

    /// <summary>At first the server refuses the request for the bets, or offers no bets.</summary>
    [Theory]
    [InlineData("war", "GUMMY", true)]
    [InlineData("hoaqua", "KEOHOLO", false)]
    [InlineData("minipoker", "MINIPOKER", true)]
    public void Spinning_is_impossible_until_the_bets_are_loaded(string key, string commandPrefix, bool refusesBetRequest)
    {
        using TestClient client = TestClient.CreateFullClient();
        client.LogIn();
        // The handlers below capture this variable and refusesBetRequest themselves, not their
        // values. Assigning both later changes the server's answers without registering anything
        // again.
        int[] bets = [];
        client.Server.OnPlayerCommand(commandPrefix + ".GET_INFO", (player, _) => player.Reply(commandPrefix + ".GET_INFO", reply => reply.WriteList(bets, static (row, bet) => row.WriteInt(bet))));
        client.Server.Options.ShouldRefuseCommand = command => refusesBetRequest && command == commandPrefix + ".GET_INFO";
        client.Games.OpenWindow(key);
        client.Host.Advance(1);
        if (refusesBetRequest)
        {
            client.Host.PressKey(Key.Escape); // closes the message box
            client.Host.Advance(0.5);
        }

        Node window = client.Host.Find($"Windows/{key}/window");
        Assert.Equal((false, false), (window.Get<Button>("spin").AcceptsInput, window.Get<Button>("automatic").AcceptsInput));
        (refusesBetRequest, bets) = (false, [100, 500]);
        // This button asks for the bets again, so the window recovers without being reopened.
        client.Host.Click(window.Find("bets/waiting/again")!);
        client.Host.Advance(0.5);
        Assert.Equal((true, true), (window.Get<Button>("spin").AcceptsInput, window.Get<Button>("automatic").AcceptsInput));
        Assert.Equal("500", window.Get<Label>("bets/tab1").Text);
    }

    [Fact]
    public void A_jackpot_in_the_one_line_slot_does_not_block_the_controls()
    {
        using SlotWindow slot = Open("war", isJackpot: true);
        slot.Click("spin", 20);
        // After 20 seconds the jackpot is still on display. The next spin has to remove it, and
        // nothing else may be blocked until then.
        Assert.True(slot["win"].Active);
        slot.Click("bets/tab1");
        slot.Click("spin", 0.1);
        Assert.False(slot["win"].Active);
        slot.Host.Advance(1);
        Assert.Equal([100, 1_000], slot.Bets);
    }
}
