/*
 * Drives a chat box that stands open over a running card table and checks where typed characters
 * and Enter end up: in the chat line, at the table as SUBMIT, or in the bet keypad. The
 * constructor logs in, installs the server's handlers, deals a hand and opens the chat, in that
 * order. The handlers record what reaches the server in said, hands and bets. The tests type, drag
 * a card in between, press Enter and then compare these records.
 */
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
        // The handlers record a request before they answer it, so the tests judge what was sent
        // and not what the screen shows.
        client.Server.OnPlayer("CHAT.SEND", (player, line) =>
        {
            said.Add(line.ReadString());
            player.Reply("CHAT.SEND");
        });
        client.Server.OnPlayer("SUBMIT", (player, _) =>
        {
            hands++;
            player.Reply("SUBMIT");
        });
        client.Server.OnPlayer("TAIXIU.BET", (player, bet) =>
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
            // A typed character arrives as a key press followed by its text. Digits and spaces
            // count as Key.Other, and a character takes 0.1 seconds, so "cho ti" takes 0.6.
            Host.PressKey(char.IsLetter(letter) ? Key.Letter : Key.Other);
            Host.Engine.Input.Type(letter.ToString());
            Host.Advance(0.1);
        }
    }

    private void MoveCard()
    {
        // The drag goes from the second last card to the last. The places are worked out at the
        // call, from where the cards lie then.
        IReadOnlyList<HandCard> hand = Host.Find("MauBinh/hand").Get<OwnHand>().Cards;
        Vector2[] places = [.. hand.TakeLast(2).Select(card => TestHost.MiddleOf(card.Node) + new Vector2(40, -60))];
        Host.Drag(places[0], places[1]);
        Host.Advance(0.5);
    }

    /// <summary>
    /// The second Enter follows within 0.2 seconds. Once the first has sent the line, the second
    /// must not submit the hand, which is why the tests also compare hands.
    /// </summary>
    private void PressEnterTwice()
    {
        Host.PressKey(Key.Enter);
        Host.Advance(0.2);
        Host.PressKey(Key.Enter);
        Host.Advance(1);
    }

    /// <summary>
    /// The card is moved between before and after. An empty after means that Enter must still send
    /// the line after the drag, and an empty before that the first character must find its way into
    /// the chat on its own, even a digit.
    /// </summary>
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

        // The count stays at 1, the line sent above: a lone space sends nothing, whether typed
        // after a drag or after a click into the input.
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
        // "chà" is still being composed when the card is moved. It must stay in the line, and the
        // next word, composed and then typed as "bạn", must join it.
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
    public void The_second_half_of_a_double_press_sends_no_half_written_line()
    {
        Write("cho");
        MoveCard();
        // The message box opens over the half-written "cho". Neither Enter may send or clear that
        // line, nor submit the hand.
        Host.Engine.Get<AppUtil>().ShowConfirm("Rời bàn?", static () => { });
        Host.Advance(2);
        PressEnterTwice();
        Assert.Equal((0, 0, "cho"), (said.Count, hands, Line.Text));
    }

    /// <summary>
    /// The chip has put 50,000 on the keypad. Typing "50" appends its digits, giving 5,000,050, and
    /// Enter bets. With "20 giay nua 12" the letters turn the entry into chat: the amount falls to
    /// 0, and the line is heard without its leading 20.
    /// </summary>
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
        // The first line said is the "hi" from OpenKeypad.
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

    /// <summary>
    /// Sends "hi" first, so said already holds one line when a test goes on. The button for bets is
    /// not usable at all times, hence the wait before the click.
    /// </summary>
    private void OpenKeypad()
    {
        Write("hi");
        Host.PressKey(Key.Enter);
        client.Games.Open("taixiu");
        Host.Advance(1);
        Host.Until(() => Host.Find("Windows/taixiu/window/xiu/enter").Get<Button>().IsUsable, 90, "the bets");
        Host.Click("Windows/taixiu/window/xiu/enter");
        Host.Advance(0.5);
    }
}
