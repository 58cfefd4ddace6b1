/*
 * Checks where keys, typed text and input method compositions go when a player alternates between
 * the chat and a game. The constructor logs in, records the chat, hand and bet commands that reach
 * the server, deals a MauBinh hand and opens the general chat. Tests then mix typing helpers with
 * MoveCard or OpenKeypad, press Enter, and compare the recorded commands. A keystroke that goes to
 * the wrong place shows up as an extra message, bet or submitted hand, or as a missing one.
 */
using System.Numerics;
using Korval.CardTable;
using Korval.Common;

namespace Korval.Tests.Chat;

/// <summary>Tests with a player who types in the chat, uses a game, and continues to type.</summary>
public sealed class TypingWhilePlayingTests : IDisposable
{
    private static readonly int[] cards = [9, 22, 35, 11, 37, 19, 5, 43, 29, 2, 38, 51, 49];
    private readonly TestClient client = TestClient.CreateFullClient();
    private readonly List<string> sentMessages = [];
    private readonly List<long> bets = [];
    private int submittedHandCount;

    public TypingWhilePlayingTests()
    {
        client.LogIn();
        // The handlers record a command and then reply under the same name, so the client gets an
        // answer to its request.
        client.Server.OnPlayerCommand("CHAT.SEND", (session, request) =>
        {
            sentMessages.Add(request.ReadString());
            session.Reply("CHAT.SEND");
        });
        client.Server.OnPlayerCommand("SUBMIT", (session, _) =>
        {
            submittedHandCount++;
            session.Reply("SUBMIT");
        });
        client.Server.OnPlayerCommand("TAIXIU.BET", (session, request) =>
        {
            bets.Add(request.ReadLong());
            session.Reply("TAIXIU.BET");
        });
        TableScript script = new(client, 0, new ScriptedPlayer(0, "maytrang", 1_000_000), new ScriptedPlayer(1, "tom", 1_000_000)) { States = [] };
        script.OpenTable("MauBinh");
        script.StartMatch([.. MauBinhScript.CreateFaceUpRows(0, cards), .. MauBinhScript.CreateFaceDownRows(1)]);
        script.SetTurn(-1, 120);
        Host.Advance(2);
        Host.Engine.Get<IChat>().openChatBox(ChatChannel.General);
        Host.Advance(0.5);
    }

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private TextField ChatInput => Host.Find("Windows/chat/input").Get<TextField>();

    /// <summary>
    /// Sends a key press and then the text, because a focused button reacts to keys but receives no
    /// text. A space has its own key, so it can act on a button where a letter would not.
    /// </summary>
    private void TypeText(string text)
    {
        foreach (char character in text)
        {
            Host.PressKey(character == ' ' ? Key.Space : Key.Character);
            Host.Engine.Input.TypeText(character.ToString());
            Host.Advance(0.1);
        }
    }

    /// <summary>
    /// Grows one composition, so "xin" arrives as "x", "xi", "xin", each replacing the one before.
    /// The composition is left open: the caller decides whether a click, a key, a commit or an
    /// empty composition ends it.
    /// </summary>
    private void TypeWithInputMethod(string word)
    {
        for (int length = 1; length <= word.Length; length++)
        {
            Host.Engine.Input.SetComposition(word[..length]);
            Host.Advance(0.1);
        }
    }

    /// <summary>
    /// Drags between the last two cards of the hand, which must therefore hold at least two. Both
    /// points get the same offset, so the drag covers exactly the distance between the two centres.
    /// </summary>
    private void MoveCard()
    {
        IReadOnlyList<HandCard> hand = Host.Find("MauBinh/hand").Get<OwnHand>().Cards;
        Vector2[] positions = [.. hand.TakeLast(2).Select(card => TestHost.GetCentre(card.Node) + new Vector2(40, -60))];
        Host.Drag(positions[0], positions[1]);
        Host.Advance(0.5);
    }

    /// <summary>
    /// The first Enter should finish the message or bet. The second shows whether the focus then
    /// falls to something that Enter would trigger, such as submitting the hand. The final wait
    /// lets the requests reach the server.
    /// </summary>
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
    public void Moving_a_card_does_not_interrupt_a_chat_message(string textBefore, string textAfter, string expectedText)
    {
        // An empty part types nothing, so the rows also cover a message that starts after the move
        // and one that is complete before it.
        TypeText(textBefore);
        MoveCard();
        TypeText(textAfter);
        PressEnterTwice();
        // Assert.Single fails on a second message and otherwise returns the only one, so text and
        // hand count are compared together.
        Assert.Equal((expectedText, 0), (Assert.Single(sentMessages), submittedHandCount));

        MoveCard();
        TypeText(" "); // a space does not start a chat message
        PressEnterTwice();
        Host.Click("Windows/chat/input");
        TypeText(" "); // an empty message cannot be sent
        PressEnterTwice();
        // The one message is the one from the first half of the test.
        Assert.Equal((1, 0), (sentMessages.Count, submittedHandCount));
    }

    [Fact]
    public void Text_from_an_input_method_goes_to_the_chat_after_moving_a_card()
    {
        Host.Engine.Input.SetComposition("chà");
        Host.RunFrame();
        // The composition "chà" is still open when the card moves, and it must be kept rather than
        // lost.
        MoveCard();
        Host.Engine.Input.SetComposition("b");
        Host.RunFrame();
        // The input method withdraws "b" before it delivers the final word; if "b" stayed, the
        // result would be "chàbbạn".
        Host.Engine.Input.SetComposition("");
        Host.Engine.Input.TypeText("bạn");
        Host.RunFrame();
        Assert.Equal("chàbạn", ChatInput.Text);
    }

    [Fact]
    public void Text_from_an_input_method_is_kept_when_the_player_clicks_elsewhere()
    {
        TypeText("chao ");
        TypeWithInputMethod("bạn");
        // Changing tabs ends the open composition. Its text must stay with the general chat, where
        // "ơi" is later appended to it.
        Host.Click("Windows/chat/tabs/tab2");
        Assert.Equal("", ChatInput.Text); // the text belongs to the general chat
        Host.Click("Windows/chat/tabs/tab0");
        TypeWithInputMethod("ơi");
        Host.Engine.Input.CommitComposition();
        Host.Advance(1);
        Assert.Equal("chao bạnơi", ChatInput.Text);
        TypeWithInputMethod("nhé");
        // Sending with an open composition must include it, so "nhé" is part of the message
        // although it was never committed.
        Host.Click("Windows/chat/send");
        Assert.Equal(("chao bạnơinhé", ""), (Assert.Single(sentMessages), ChatInput.Text));
        TypeWithInputMethod("xin");
        Host.PressKey(Key.Tab);
        Assert.Equal("xin", ChatInput.Text);
    }

    [Fact]
    public void Text_typed_after_pressing_the_Tab_key_goes_to_the_chat()
    {
        MoveCard();
        Host.PressKey(Key.Tab, KeyModifiers.Shift);
        // Kept to check later that Shift+Tab followed by Tab leads back to the same control.
        Control button = Host.Engine.Input.Focus!;
        Assert.True(button.Node.IsInSubtreeOf(Host.Find("MauBinh")));
        Host.PressKey(Key.Character); // a button receives keys, but no text
        // The space takes the focus off the button but starts no message, which is why the text
        // expected at the end has no leading space.
        TypeText(" ");
        Assert.Null(Host.Engine.Input.Focus);
        Host.PressKey(Key.Tab, KeyModifiers.Shift);
        Host.PressKey(Key.Tab);
        Assert.Equal(button, Host.Engine.Input.Focus);
        Host.PressKey(Key.Character);
        TypeText("ua ban oi");
        PressEnterTwice();
        Assert.Equal(("ua ban oi", 0), (Assert.Single(sentMessages), submittedHandCount));
    }

    [Fact]
    public void Pressing_Enter_twice_in_a_question_sends_no_chat_message()
    {
        TypeText("cho");
        MoveCard();
        Host.Engine.Get<AppUtil>().ShowConfirm("Rời bàn?", static () => { });
        Host.Advance(2);
        // Both presses belong to the question, so the draft "cho" must survive unsent and the hand
        // must stay unsubmitted.
        PressEnterTwice();
        Assert.Equal((0, 0, "cho"), (sentMessages.Count, submittedHandCount, ChatInput.Text));
    }

    /// <summary>The player closes a message box with Enter. Behind it is a keypad on which they have typed a bet.</summary>
    [Fact]
    public void Pressing_Enter_twice_in_a_message_box_places_no_bet()
    {
        OpenKeypad();
        Host.Engine.Input.TypeText("50000");
        Host.RunFrame();
        CloseMessageWithEnter();
        Assert.Empty(bets);
        // An Enter right after the box has closed must not bet either, since the player may have
        // pressed it only to dismiss the message.
        Host.PressKey(Key.Enter);
        Host.Advance(1);
        Assert.Empty(bets);
        CloseMessageWithEnter();
        // Editing the amount makes Enter count again: Backspace turns 50000 into 5000, and that is
        // the bet placed.
        Host.PressKey(Key.Backspace);
        Host.PressKey(Key.Enter);
        Host.Advance(0.5);
        Assert.Equal([5_000], bets);

        void CloseMessageWithEnter()
        {
            Host.Engine.Get<IAppPanels>().showError("Bảo trì lúc 3 giờ.\nHãy chơi hết ván.");
            Host.Advance(2);
            Host.PressKey(Key.Enter);
            Host.Advance(0.3);
        }
    }

    [Theory]
    [InlineData("nao 12", "nao 12", "50,000")]
    [InlineData("20 giay nua 12", "giay nua 12", "0")] // the number is part of a chat message
    [InlineData("50", "", "5,000,050")]
    public void Typed_text_is_either_a_chat_message_or_a_bet(string typed, string expectedMessage, string expectedAmount)
    {
        OpenKeypad();
        // The chip sets the amount to 50,000 and typed digits are appended: "5" gives 500,005 and
        // "0" gives 5,000,050. Letters turn the input into a chat message, and digits typed just
        // before them move out of the amount.
        Host.Click("Windows/taixiu/window/chip3");
        TypeText(typed);
        Assert.Equal(expectedAmount, Host.Find("Windows/taixiu/keypad/amount").Get<Label>().Text);
        PressEnterTwice();
        // Skips the "hi" that OpenKeypad sends.
        Assert.Equal(expectedMessage, string.Join(' ', sentMessages.Skip(1)));
        // The second Enter must not repeat the bet, so the count is exactly one when no message is
        // expected.
        Assert.Equal(expectedMessage.Length > 0 ? 0 : 1, bets.Count);
    }

    [Fact]
    public void A_number_typed_with_an_open_keypad_is_not_sent_as_chat()
    {
        OpenKeypad();
        // Using the table while the keypad is open must not redirect the digits: they become
        // neither a message nor a bet, and Enter does not submit the hand. The one message is the
        // "hi" from OpenKeypad.
        MoveCard();
        TypeText("50");
        PressEnterTwice();
        Assert.Equal((1, 0, 0), (sentMessages.Count, bets.Count, submittedHandCount));
    }

    [Fact]
    public void A_number_typed_while_no_keypad_is_open_goes_to_the_chat()
    {
        client.Games.OpenWindow("minipoker");
        Host.Advance(1);
        Host.Click("Windows/minipoker/window/guide button");
        Host.PressKey(Key.Escape);
        // Without a keypad, leading digits have no amount to go to, so the message must keep its
        // "20".
        TypeText("20k nhe");
        PressEnterTwice();
        Assert.Equal("20k nhe", Assert.Single(sentMessages));
    }

    [Fact]
    public void Digits_typed_after_betting_has_closed_are_not_sent_as_chat()
    {
        OpenKeypad();
        TypeText("5");
        // The keypad disappears between two digits of the same number. The remaining "000" must
        // not start a chat message, and the unfinished bet must not be placed.
        Host.AdvanceUntil(() => !Host.Find("Windows/taixiu/keypad").ActiveInTree, 90, "the end of the bets");
        TypeText("000");
        PressEnterTwice();
        Assert.Equal((1, 0), (sentMessages.Count, bets.Count));
    }

    [Fact]
    public void A_bet_typed_with_an_input_method_counts_only_once()
    {
        OpenKeypad();
        string GetAmountText() => Host.Find("Windows/taixiu/keypad/amount").Get<Label>().Text;
        // The amount follows the composition before it is committed, so cancelling it must bring
        // back the value from before, here 0.
        TypeWithInputMethod("20");
        Assert.Equal("20", GetAmountText());
        Host.Engine.Input.SetComposition(""); // cancels the composition
        Host.RunFrame();
        Assert.Equal("0", GetAmountText());
        Host.Click("Windows/taixiu/window/chip2");
        TypeWithInputMethod("55555"); // the last digit is not accepted
        // Replaces the composition "55555" instead of extending it, so the chip's 10,000 becomes
        // 100,005.
        TypeWithInputMethod("5");
        Assert.Equal("100,005", GetAmountText());
        // A chip replaces the amount, including the digits still being composed. Ending that
        // composition afterwards must not alter the chip's 10,000.
        Host.Click("Windows/taixiu/window/chip2");
        Host.Engine.Input.SetComposition("");
        Host.RunFrame();
        Assert.Equal("10,000", GetAmountText());

        TypeWithInputMethod("5");
        Host.Engine.Input.SetComposition("");
        Host.Engine.Input.TypeText("5"); // the order of these two calls depends on the operating system
        // Here the text arrives before the composition ends, the reverse of the "5" above. Each
        // digit must count once: 10,000 becomes 100,005 and then 1,000,057, whereas a doubled 7
        // would give 10,000,577.
        TypeWithInputMethod("7");
        Host.Engine.Input.TypeText("7");
        Host.Engine.Input.SetComposition("");
        Host.PressKey(Key.Enter);
        Host.Advance(0.5);
        Assert.Equal([1_000_057], bets);
    }

    /// <summary>
    /// Sends "hi" first, so tests that use this find one chat message already recorded and count
    /// from there. Betting is not open all the time, so it waits for the button to accept input
    /// before clicking it.
    /// </summary>
    private void OpenKeypad()
    {
        TypeText("hi");
        Host.PressKey(Key.Enter);
        client.Games.OpenWindow("taixiu");
        Host.Advance(1);
        Host.AdvanceUntil(() => Host.Find("Windows/taixiu/window/xiu/enter").Get<Button>().AcceptsInput, 90, "the bets");
        Host.Click("Windows/taixiu/window/xiu/enter");
        Host.Advance(0.5);
    }
}
