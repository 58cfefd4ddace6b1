using Korval.Common;
using Korval.MiniGames;
using Korval.Net;

namespace Korval.Tests.Reels;

/// <summary>What the slots in windows do alike.</summary>
public sealed class SmallSlotTests
{
    /// <summary>The answer of each to a turn that has won much.</summary>
    private static readonly Dictionary<string, (string Start, Action<OutgoingRequest, bool> Answer)> slots = new()
    {
        ["war"] = ("GUMMY.START", static (reply, jackpot) => reply.WriteString("a-a-a").WriteInt(5_000).WriteString("0-1-2").WriteBool(!jackpot).WriteBool(jackpot)),
        ["hoaqua"] = ("KEOHOLO.START", static (reply, jackpot) => reply.WriteInt(0).WriteInt(0).WriteInt(5_000).WriteInt(0).WriteBool(!jackpot).WriteBool(jackpot)),
        ["autochess"] = ("PIGS.START", static (reply, jackpot) => reply.WriteByte(0).WriteByte(0).WriteInt(5_000).WriteByte(0).WriteBool(!jackpot).WriteBool(jackpot)),
    };

    private static SlotWindow Open(string key, bool jackpot = false) => new(key, slots[key].Start, reply => slots[key].Answer(reply, jackpot), withLines: key == "autochess");

    [Theory]
    [InlineData("war")]
    [InlineData("hoaqua")]
    [InlineData("autochess")]
    public void Automatic_play_can_be_ended_while_a_great_win_shows(string key)
    {
        using SlotWindow slot = Open(key);
        slot.Click("automatic");
        slot.Host.Until(() => slot["win"].Active);
        slot.Click("automatic", 9);
        Assert.Equal((false, 1), (slot.IsAutomatic, slot.Bets.Count));
    }

    [Fact]
    public void A_jackpot_ends_the_automatic_play_when_the_reels_have_shown_it()
    {
        using SlotWindow slot = Open("war", jackpot: true);
        slot.Click("automatic");
        slot.Host.Until(() => slot.Bets.Count == 1);
        while (!slot.Reels.IsStopped)
        {
            Assert.True(slot.IsAutomatic); // else it would tell of the jackpot before them
            slot.Host.Frame();
        }

        slot.Host.Until(() => !slot.IsAutomatic, limit: 0.1);
        slot.Host.Advance(20);
        Assert.Equal([100], slot.Bets);
    }

    [Fact]
    public void A_jackpot_that_is_gone_does_not_tell_who_has_won_it_before_his_reels_do()
    {
        using SlotWindow slot = Open("autochess", jackpot: true);
        int before = Pot();
        slot.Host.Until(() => Pot() != before, limit: 5, what: "the server's own news, which come every few seconds");
        slot.Click("spin", 0.6);
        slot.Client.Link!.Session!.Push("MINIGAME.POT_CHANGED", static note => note.WriteByte(0).WriteByte(1).WriteString("autochess").WriteByte(1).WriteInt(100).WriteInt(7));
        slot.Client.Server.Broadcast("NOTIFY_ALL", note => note.WriteByte(0).WriteString(slot.Client.Session.ShownName).WriteString("100").WriteString("5,000").WriteString("Auto Chess"));
        slot.Host.Advance(0.6);
        Assert.False(slot.Reels.IsStopped);
        Assert.True(Pot() >= before);
        Assert.NotEqual(7, slot.Host.Engine.Get<Jackpots>().GetAmount("autochess", 100)); // nor does any other place
        Assert.Null(slot.Host.Root.Find("banner"));
        slot.Host.Until(() => Pot() == 7, limit: 2.5);
        Assert.True(slot.Reels.IsStopped);
        Assert.NotNull(slot.Host.Root.Find("banner"));

        int Pot() => int.Parse(slot.Text("pot/amount").Replace(",", ""));
    }

    [Fact]
    public void The_history_waits_for_the_turn_that_its_own_reels_have_yet_to_show_and_for_no_other_game()
    {
        using SlotWindow slot = Open("war");
        int asked = 0;
        slot.Client.Games.OpenWindow("taixiu");
        slot.Host.Advance(0.5);
        Routine dice = slot.Host.Root.FindAll<MiniGame>().First(static game => game.Key == "taixiu").DelayBalance();
        slot.Client.Server.OnPlayerCommand("MATCH.HISTORY", (player, _) =>
        {
            asked++;
            player.Reply("MATCH.HISTORY", static reply => reply.WriteByte(1).WriteLong(7).WriteString("").WriteString("").WriteString("100").WriteString("-100").WriteString("7654321"));
        });
        slot.Click("spin", 0.3);
        slot.Click("history button", 0.3);
        Assert.Equal((0, false), (asked, slot.Reels.IsStopped));
        slot.Host.Until(() => asked == 1);
        Assert.True(slot.Reels.IsStopped);
        slot.Host.Advance(0.5);
        Assert.Equal((true, false), (Tells("-100"), Tells("7,654,321"))); // what the dice have brought is in it
        dice.Stop();
        slot.Host.Advance(0.5);
        Assert.True(Tells("7,654,321"));

        bool Tells(string text) => slot.Host.Root.FindAll<Label>().Any(label => label.Text == text);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void What_has_been_won_pays_the_next_turn_once(bool balanceFirst)
    {
        using SlotWindow slot = Open("war");
        Pay(3_000 - slot.Client.Session.chipBalance);
        Action<OutgoingRequest> win = slot.Answer;
        slot.Answer = reply =>
        {
            win(reply);
            if (balanceFirst)
            {
                Pay(5_000);
            }
            else
            {
                slot.Client.Server.Clock.After(0, () => Pay(5_000));
            }
        };
        slot.Click("spin", 12);
        slot.Click("bets/tab2");
        slot.Click("spin", 2);
        Assert.Equal([100], slot.Bets); // 10,000 are more than he has

        void Pay(long gold) => slot.Client.Server.Pay(slot.Client.Account!, gold);
    }

    [Theory]
    [InlineData(2)]
    [InlineData(4)]
    public void Every_stake_that_the_server_offers_has_a_button(int stakes)
    {
        using SlotWindow slot = Open("war");
        slot.Client.Server.OnPlayerCommand("GUMMY.GET_INFO", (player, _) => player.Reply("GUMMY.GET_INFO", reply => reply.WriteList([.. Enumerable.Range(1, stakes)], static (row, i) => row.WriteInt(100 * i))));
        slot.Click("close", 0.5);
        slot.Open();
        slot.Click($"bets/tab{stakes - 1}");
        slot.Click("spin", 1);
        Assert.Equal([100 * stakes], slot.Bets);
        Assert.Equal(stakes, slot["bets"].Children.Count(static tab => tab.Active));
    }

    /// <summary>The house has closed the game, or offers nothing at present.</summary>
    [Theory]
    [InlineData("war", "GUMMY", true)]
    [InlineData("hoaqua", "KEOHOLO", false)]
    [InlineData("minipoker", "MINIPOKER", true)]
    public void Without_stakes_one_can_only_ask_for_them(string key, string commands, bool isClosed)
    {
        using TestClient client = TestClient.Whole();
        client.LogIn();
        int[] stakes = [];
        client.Server.OnPlayerCommand(commands + ".GET_INFO", (player, _) => player.Reply(commands + ".GET_INFO", reply => reply.WriteList(stakes, static (row, bet) => row.WriteInt(bet))));
        client.Server.Options.ShouldRefuse = command => isClosed && command == commands + ".GET_INFO";
        client.Games.OpenWindow(key);
        client.Host.Advance(1);
        if (isClosed)
        {
            client.Host.PressKey(Key.Escape); // the message box
            client.Host.Advance(0.5);
        }

        Node window = client.Host.Find($"Windows/{key}/window");
        Assert.Equal((false, false), (window.Get<Button>("spin").AcceptsInput, window.Get<Button>("automatic").AcceptsInput));
        (isClosed, stakes) = (false, [100, 500]);
        client.Host.Click(window.Find("bets/waiting/again")!);
        client.Host.Advance(0.5);
        Assert.Equal((true, true), (window.Get<Button>("spin").AcceptsInput, window.Get<Button>("automatic").AcceptsInput));
        Assert.Equal("500", window.Get<Label>("bets/tab1").Text);
    }

    [Fact]
    public void The_jackpot_of_the_one_line_slot_stays_until_the_next_turn_and_is_in_nobodys_way()
    {
        using SlotWindow slot = Open("war", jackpot: true);
        slot.Click("spin", 20);
        Assert.True(slot["win"].Active);
        slot.Click("bets/tab1");
        slot.Click("spin", 0.1);
        Assert.False(slot["win"].Active);
        slot.Host.Advance(1);
        Assert.Equal([100, 1_000], slot.Bets);
    }
}
