using System.Numerics;
using Korval.CardTable;
using Korval.Common;

namespace Korval.Tests.Chat;

/// <summary>Who writes in an open chat, plays and writes on.</summary>
public sealed class WriteOnTests : IDisposable
{
    private static readonly int[] cards = [9, 22, 35, 11, 37, 19, 5, 43, 29, 2, 38, 51, 49];
    private readonly TestClient client = TestClient.Whole();
    private readonly List<string> said = [];
    private readonly List<long> bets = [];
    private int hands;

    public WriteOnTests()
    {
        client.LogIn();
        client.Server.OnPlayerCommand("CHAT.SEND", (player, line) =>
        {
            said.Add(line.ReadString());
            player.Reply("CHAT.SEND");
        });
        client.Server.OnPlayerCommand("SUBMIT", (player, _) =>
        {
            hands++;
            player.Reply("SUBMIT");
        });
        client.Server.OnPlayerCommand("TAIXIU.BET", (player, bet) =>
        {
            bets.Add(bet.ReadLong());
            player.Reply("TAIXIU.BET");
        });
        TableScript script = new(client, 0, new Guest(0, "maytrang", 1_000_000), new Guest(1, "tom", 1_000_000)) { States = [] };
        script.Open("MauBinh");
        script.Start([.. MauBinhScript.Rows(0, cards), .. MauBinhScript.Closed(1)]);
        script.SetTurn(-1, 120);
        Host.Advance(2);
        Host.Engine.Get<IChat>().openChatBox(ChatChannel.General);
        Host.Advance(0.5);
    }

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private TextField Line => Host.Find("Windows/chat/input").Get<TextField>();

    private void Write(string text)
    {
        foreach (char letter in text)
        {
            Host.PressKey(letter == ' ' ? Key.Space : Key.Letter);
            Host.Engine.Input.Type(letter.ToString());
            Host.Advance(0.1);
        }
    }

    private void Compose(string word)
    {
        for (int letters = 1; letters <= word.Length; letters++)
        {
            Host.Engine.Input.Compose(word[..letters]);
            Host.Advance(0.1);
        }
    }

    private void MoveCard()
    {
        IReadOnlyList<HandCard> hand = Host.Find("MauBinh/hand").Get<OwnHand>().Cards;
        Vector2[] places = [.. hand.TakeLast(2).Select(card => TestHost.MiddleOf(card.Node) + new Vector2(40, -60))];
        Host.Drag(places[0], places[1]);
        Host.Advance(0.5);
    }

    private void PressEnterTwice()
    {
        Host.PressKey(Key.Enter);
        Host.Advance(0.2);
        Host.PressKey(Key.Enter);
        Host.Advance(1);
    }

    [Theory]
    [InlineData("", "cho ti", "cho ti")]
    [InlineData("cho", " ti", "cho ti")]
    [InlineData("cho ", "ti 12", "cho ti 12")]
    [InlineData("cho ti", "", "cho ti")]
    [InlineData("gap luc ", "8 gio", "gap luc 8 gio")]
    [InlineData("", "20", "20")]
    public void His_line_is_read_and_his_hand_stays(string before, string after, string whole)
    {
        Write(before);
        MoveCard();
        Write(after);
        PressEnterTwice();
        Assert.Equal((whole, 0), (Assert.Single(said), hands));

        MoveCard();
        Write(" "); // begins no line
        PressEnterTwice();
        Host.Click("Windows/chat/input");
        Write(" "); // nor is there anything to say
        PressEnterTwice();
        Assert.Equal((1, 0), (said.Count, hands));
    }

    [Fact]
    public void A_word_that_is_put_together_leads_back_too()
    {
        Host.Engine.Input.Compose("chà");
        Host.Frame();
        MoveCard();
        Host.Engine.Input.Compose("b");
        Host.Frame();
        Host.Engine.Input.Compose("");
        Host.Engine.Input.Type("bạn");
        Host.Frame();
        Assert.Equal("chàbạn", Line.Text);
    }

    [Fact]
    public void A_word_that_is_put_together_stands_as_soon_as_he_goes_on_with_something_else()
    {
        Write("chao ");
        Compose("bạn");
        Host.Click("Windows/chat/tabs/tab2");
        Assert.Equal("", Line.Text); // it is not for these
        Host.Click("Windows/chat/tabs/tab0");
        Compose("ơi");
        Host.Engine.Input.CommitComposition();
        Host.Advance(1);
        Assert.Equal("chao bạnơi", Line.Text);
        Compose("nhé");
        Host.Click("Windows/chat/send");
        Assert.Equal(("chao bạnơinhé", ""), (Assert.Single(said), Line.Text));
        Compose("xin");
        Host.PressKey(Key.Tab);
        Assert.Equal("xin", Line.Text);
    }

    [Fact]
    public void Who_writes_after_Tab_presses_no_button_and_Tab_goes_on_from_there()
    {
        MoveCard();
        Host.PressKey(Key.Tab, KeyModifiers.Shift);
        Control button = Host.Engine.Input.Focus!;
        Assert.True(button.Node.IsIn(Host.Find("MauBinh")));
        Host.PressKey(Key.Letter); // no text is listened to on a button
        Write(" ");
        Assert.Null(Host.Engine.Input.Focus);
        Host.PressKey(Key.Tab, KeyModifiers.Shift);
        Host.PressKey(Key.Tab);
        Assert.Equal(button, Host.Engine.Input.Focus);
        Host.PressKey(Key.Letter);
        Write("ua ban oi");
        PressEnterTwice();
        Assert.Equal(("ua ban oi", 0), (Assert.Single(said), hands));
    }

    [Fact]
    public void The_second_half_of_a_double_press_sends_no_half_written_line()
    {
        Write("cho");
        MoveCard();
        Host.Engine.Get<AppUtil>().ShowConfirm("Rời bàn?", static () => { });
        Host.Advance(2);
        PressEnterTwice();
        Assert.Equal((0, 0, "cho"), (said.Count, hands, Line.Text));
    }

    /// <summary>A notice that he sends away lies over the keypad on which a stake stands.</summary>
    [Fact]
    public void The_second_half_of_a_double_press_stakes_nothing_and_a_pasted_stake_counts_at_once()
    {
        OpenKeypad();
        Host.Engine.Input.Type("50000");
        Host.Frame();
        SendNoticeAway();
        Assert.Empty(bets);
        Host.PressKey(Key.Enter);
        Host.Advance(1);
        Assert.Empty(bets);
        SendNoticeAway();
        Host.PressKey(Key.Backspace);
        Host.PressKey(Key.Enter);
        Host.Advance(0.5);
        Assert.Equal([5_000], bets);

        void SendNoticeAway()
        {
            Host.Engine.Get<IAppPanels>().showError("Bảo trì lúc 3 giờ.\nHãy chơi hết ván.");
            Host.Advance(2);
            Host.PressKey(Key.Enter);
            Host.Advance(0.3);
        }
    }

    [Theory]
    [InlineData("nao 12", "nao 12", "50,000")]
    [InlineData("20 giay nua 12", "giay nua 12", "0")] // the number belongs to the sentence
    [InlineData("50", "", "5,000,050")]
    public void What_he_writes_is_no_bet_and_what_he_bets_is_not_said(string typed, string heard, string amount)
    {
        OpenKeypad();
        Host.Click("Windows/taixiu/window/chip3");
        Write(typed);
        Assert.Equal(amount, Host.Find("Windows/taixiu/keypad/amount").Get<Label>().Text);
        PressEnterTwice();
        Assert.Equal(heard, string.Join(' ', said.Skip(1)));
        Assert.Equal(heard.Length > 0 ? 0 : 1, bets.Count);
    }

    [Fact]
    public void What_he_may_mean_for_the_open_keypad_is_not_said_though_he_has_moved_a_card()
    {
        OpenKeypad();
        MoveCard();
        Write("50");
        PressEnterTwice();
        Assert.Equal((1, 0, 0), (said.Count, bets.Count, hands));
    }

    [Fact]
    public void A_window_without_a_text_keeps_no_number_from_the_chat()
    {
        client.Games.OpenWindow("minipoker");
        Host.Advance(1);
        Host.Click("Windows/minipoker/window/guide button");
        Host.PressKey(Key.Escape);
        Write("20k nhe");
        PressEnterTwice();
        Assert.Equal("20k nhe", Assert.Single(said));
    }

    [Fact]
    public void The_rest_of_a_stake_is_not_said_when_the_bets_close()
    {
        OpenKeypad();
        Write("5");
        Host.Until(() => !Host.Find("Windows/taixiu/keypad").ActiveInTree, 90, "the end of the bets");
        Write("000");
        PressEnterTwice();
        Assert.Equal((1, 0), (said.Count, bets.Count));
    }

    [Fact]
    public void A_number_that_an_input_method_holds_back_is_seen_and_staked_once()
    {
        OpenKeypad();
        string Amount() => Host.Find("Windows/taixiu/keypad/amount").Get<Label>().Text;
        Compose("20");
        Assert.Equal("20", Amount());
        Host.Engine.Input.Compose(""); // given up
        Host.Frame();
        Assert.Equal("0", Amount());
        Host.Click("Windows/taixiu/window/chip2");
        Compose("55555"); // the last one is not taken
        Compose("5");
        Assert.Equal("100,005", Amount());
        Host.Click("Windows/taixiu/window/chip2");
        Host.Engine.Input.Compose("");
        Host.Frame();
        Assert.Equal("10,000", Amount());

        Compose("5");
        Host.Engine.Input.Compose("");
        Host.Engine.Input.Type("5"); // systems differ in which comes first
        Compose("7");
        Host.Engine.Input.Type("7");
        Host.Engine.Input.Compose("");
        Host.PressKey(Key.Enter);
        Host.Advance(0.5);
        Assert.Equal([1_000_057], bets);
    }

    private void OpenKeypad()
    {
        Write("hi");
        Host.PressKey(Key.Enter);
        client.Games.OpenWindow("taixiu");
        Host.Advance(1);
        Host.Until(() => Host.Find("Windows/taixiu/window/xiu/enter").Get<Button>().AcceptsInput, 90, "the bets");
        Host.Click("Windows/taixiu/window/xiu/enter");
        Host.Advance(0.5);
    }
}
