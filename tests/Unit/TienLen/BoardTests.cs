/*
 * Checks how the second Tiến Lên board handles dragging, sorting, plays, results and watching. The
 * constructor adds the game with that board, seats three players through a TableScript, opens the
 * table and deals five known cards to slot 0. Tests then act through clicks and drags on the host
 * or let the script speak as the server, and advance the simulated clock until the movements are
 * over. Some change the script's settings and open the table again, because these take effect on
 * opening.
 */
using System.Numerics;
using Korval.CardTable;
using Korval.Games.TienLen;
using Korval.Games.TienLen.Board;

namespace Korval.Tests.TienLen;

/// <summary>What the second board does in its own way.</summary>
public sealed class BoardTests : IDisposable
{
    private readonly TestClient client = new();
    private readonly TableScript script;
    private readonly OwnHand hand;

    public BoardTests()
    {
        client.LogIn();
        TienLenGame.Add(Host.Engine, usesSecondBoard: true);
        script = new(client, 0, new(0, "maytrang", 100, Owner: true), new(1, "tom", 100), new(2, "cua", 100));
        // Guards the whole class: with another controller the tests below would run against the
        // wrong board.
        Assert.IsType<BoardManager>(script.Open("TLMN").Get<TLMNControler>());
        hand = Host.Find("hand").Get<OwnHand>();
        // The own cards lie in the order given, 2 15 28 41 3, and several tests count on it. The
        // others are known only by their number of cards.
        script.Start(new(0, 1, 2, 15, 28, 41, 3), new(1, 1) { Count = 13 }, new(2, 1) { Count = 13 });
        Host.Advance(1.5);
    }

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private int[] Codes => [.. hand.Cards.Select(card => card.Code)];

    /// <summary>
    /// Aims 40 to the left of the middle, since the next card of the hand lies in front and may
    /// cover the middle. Throws when the hand does not hold the code.
    /// </summary>
    private Vector2 Place(int code) => TestHost.MiddleOf(hand.Cards.First(card => card.Code == code).Node) - new Vector2(40, 0);

    /// <summary>
    /// The card is inserted where it is dropped, not swapped: 100 to the right takes 15 past 28
    /// alone, 900 takes it to the end, and 10 drops it back into its own gap. It was chosen by the
    /// click before, and in each case ends up not chosen.
    /// </summary>
    [Theory]
    [InlineData(100, 20, "2 28 15 41 3")]
    [InlineData(900, 20, "2 28 41 3 15")]
    [InlineData(-900, 20, "15 2 28 41 3")]
    [InlineData(10, 20, "2 15 28 41 3")]
    [InlineData(100, 5, "2 15 28 41 3")] // let go at once: that was a tap
    public void A_card_is_dragged_between_two_others(int way, int frames, string expected)
    {
        Host.ClickAt(Place(15));
        Host.Advance(0.2);
        Host.Drag(Place(15), Place(15) + new Vector2(way, 0), frames);
        Host.Advance(0.5);
        Assert.Equal(expected, string.Join(' ', Codes));
        // The order in the list and the order on the screen from left to right must agree after
        // the move.
        Assert.Equal(Codes, hand.Cards.OrderBy(card => card.Node.X).Select(card => card.Code));
        Assert.Empty(hand.SelectedCodes);

        // A slide of 12 within 3 frames still counts as a tap, so it chooses the card.
        Host.Drag(Place(28), Place(28) + new Vector2(12, 0), 3);
        Assert.Equal([28], hand.SelectedCodes);
    }

    /// <summary>
    /// Only the row that was clicked becomes unusable, so the same player is not invited twice
    /// while the others still can be.
    /// </summary>
    [Fact]
    public void Players_who_look_for_a_table_are_invited_by_name()
    {
        Host.Click("TLMN/invite");
        Host.Advance(0.5);
        Host.Click(Host.Find("invite panel/players/content").Children[1]);
        Host.Frame();
        Assert.Equal("invite cua", client.Panels.Said[^1]);
        Assert.Equal([true, false, true], Host.Find("invite panel/players/content").Children.Select(static row => row.Get<Button>().Usable));
        Host.PressKey(Key.Escape);
        Host.Advance(0.5);
        Assert.False(Host.Find("invite panel").Active);
    }

    [Fact]
    public void The_hand_is_sorted_when_the_player_asks_for_it()
    {
        // This reply carries no cards. The new order arrives in a separate SET_CARDS, which the
        // test pushes through Sort at the moment it wants to try.
        client.Server.OnPlayerCommand("SORT_CARD", (session, _) => session.Reply("SORT_CARD"));
        int[] order = [41, 28, 15, 3, 2];
        Sort();
        Host.Advance(0.6);
        Assert.Equal([2, 15, 28, 41, 3], Codes); // nobody has asked

        float[] places = [.. hand.Cards.Select(card => card.Node.X)];
        Host.Click("sort");
        Host.Advance(0.1);
        Sort();
        Host.Advance(1);
        Assert.Equal(order, Codes);
        Assert.Equal(places, hand.Cards.Select(card => card.Node.X));

        // Here the deal interrupts the sorting movement. The new hand again has five cards, so its
        // places can be compared with those measured at the start.
        Host.Click("sort");
        Host.Advance(0.1);
        Sort();
        script.Start(new Held(0, 1, 4, 5, 6, 7, 8)); // before the hand has opened again
        Host.Advance(1.5);
        Assert.Equal(places, hand.Cards.Select(card => card.Node.X));
        Host.Click("sort");
        // The new hand holds the same five codes as the late order, so the order would fit it.
        // Staying at 2 3 15 28 41 shows that the deal has cancelled the request.
        script.Start(new Held(0, 1, 2, 3, 15, 28, 41));
        Sort(); // meant the last hand
        Host.Advance(2);
        Assert.Equal([2, 3, 15, 28, 41], Codes);
        script.Move(0, 2, 3, 15, 28, 41);
        Host.Advance(0.1);
        Assert.False(Host.Find("sort").Active);

        void Sort() => script.Push("SET_CARDS", note => note.WriteByte(0).WriteByte(1).WriteByte(-1).WriteByteList(order));
    }

    /// <summary>
    /// Earlier plays move by 90 each time a new one lands and keep their arrangement. Later
    /// children are drawn in front, so the order of the codes also tells which play lies on top.
    /// </summary>
    [Fact]
    public void All_plays_of_a_round_stay_on_the_table_the_latest_in_front()
    {
        script.Move(1, 16, 29);
        Host.Advance(1);
        Vector2[] thrown = Places();
        script.Move(2, 17, 30);
        Host.Advance(1);
        Assert.Equal(thrown.Select(static place => place + new Vector2(0, 90)), Places()[..2]); // as they lay, only pushed away
        script.Move(0, 28, 41);
        Host.Advance(1);
        Assert.Equal([16, 29, 17, 30, 28, 41], Host.Find("plays").Children.Select(card => card.Get<CardView>().Code));
        script.Push("CLEAR_CARDS");
        Host.Advance(0.5);
        Assert.Empty(Host.Find("plays").Children);

        Vector2[] Places() => [.. Host.Find("plays").Children.Select(static card => card.Position)];
    }

    /// <summary>
    /// An attribute outranks the result: slot 0 reads as an instant win although its result says 2.
    /// The next deal must forget the attributes, so slot 2 with the same 4 reads first "CÓNG" and
    /// then "Thua".
    /// </summary>
    [Fact]
    public void Words_say_who_has_won_and_how()
    {
        script.Attribute(1, "white_win");
        script.Attribute(2, "freeze");
        script.Attribute(0, "white_win", 3);
        script.GameOver((0, 2, 0), (1, 1, 50), (2, 4, -50));
        Host.Advance(0.3);
        Assert.Equal(["THẮNG TRẮNG", "THẮNG TRẮNG", "CÓNG"], Words());
        Host.Advance(6);
        Assert.Equal("CÓNG", Words()[2]); // until the next match
        script.Start(new Held(0, 1, 4));
        List<string> heard = [];
        Host.Engine.Sounds.Played += (name, _) => heard.Add(name);
        script.GameOver((0, 1, 50), (1, 2, -20), (2, 4, -30));
        Host.Advance(0.3);
        Assert.Equal(["Thắng", "Thua", "Thua"], Words());
        Assert.Equal(["win"], heard);
        Assert.Contains("20 coins volcano", client.Panels.Said);

        string[] Words() => [.. Host.Find("buttons").FindUpwards<TLMNControler>()!.Seats.Take(3).Select(seat => seat.StatusTag.Text)];
    }

    /// <summary>
    /// Someone sitting down again under the same name clears nothing; a new name does, provided the
    /// words have been up long enough. After 8 seconds they go at once, after 1 second they stay
    /// and vanish later by themselves.
    /// </summary>
    [Theory]
    [InlineData(8, "", "")]
    [InlineData(1, "Thua", "")] // he has not read them yet
    public void Results_go_when_others_sit_at_the_table_as_soon_as_they_have_been_read(double read, string then, string inTheEnd)
    {
        script.GameOver((0, 1, 50), (1, 2, -50));
        Host.Advance(read);
        script.SitDown(new(1, "tom", 50)); // only his Gold is another
        Host.Advance(0.3);
        Assert.Equal("Thua", Word());
        script.SitDown(new(3, "oc", 100));
        Host.Advance(0.3);
        Assert.Equal(then, Word());
        Host.Advance(8);
        Assert.Equal(inTheEnd, Word());

        string Word() => Host.Find("buttons").FindUpwards<TLMNControler>()!.Seats[1].StatusTag.Text;
    }

    /// <summary>
    /// Two plays 0.2 seconds apart give two throws but one landing, 3 sounds. The third play comes
    /// alone and adds a throw and a landing, which makes 5.
    /// </summary>
    [Fact]
    public void A_play_that_lands_in_the_light_of_another_one_is_not_heard()
    {
        List<string> heard = [];
        Host.Engine.Sounds.Played += (name, _) => heard.Add(name);
        script.Move(1, 7);
        Host.Advance(0.2);
        script.Move(2, 8);
        Host.Advance(1);
        Assert.Equal(2 + 1, heard.Count); // each is heard when it is thrown
        script.Move(1, 9);
        Host.Advance(1);
        Assert.Equal(3 + 2, heard.Count);
    }

    /// <summary>
    /// Slot -1 as the own slot means that no hand is the player's. In the board, the group with
    /// slot -1 holds the cards lying on the table, here two of them.
    /// </summary>
    [Fact]
    public void A_watcher_sees_the_piles_whether_he_takes_part_or_not()
    {
        (script.MySlot, script.TakesPart, script.Board) = (-1, false, [new(0, 1) { Count = 5 }, new(-1, 1, 12, 25)]);
        script.Open("TLMN");
        Assert.Equal((5, 2), (Host.Find("pile0").Get<HandPile>().Count, Host.Find("plays").Get<PlayArea>().CardCount));
        script.Push("SET_TURN", note => note.WriteByte(-2).WriteShort(5)); // there is nothing behind it
        Host.Advance(0.1);
        Assert.Equal("CHUẨN BỊ", Host.Find("countdown").Get<Label>().Text);
    }

    [Fact]
    public void The_server_hears_in_which_mode_the_table_was_entered()
    {
        client.Session.table = client.Session.table! with { ClientMode = 1 };
        // Starts as null, so that a command never sent differs from a mode of 0.
        int? mode = null;
        client.Server.OnPlayerCommand("SET_CLIENT_MODE", (session, request) =>
        {
            mode = request.ReadByte();
            session.Reply("SET_CLIENT_MODE");
        });
        script.Open("TLMN");
        Assert.Equal(1, mode);
    }

    /// <summary>
    /// OwnBoard writes nothing, so the message ends where the cards would begin; the three players
    /// must be seated all the same.
    /// </summary>
    [Fact]
    public void Between_two_matches_the_table_need_not_tell_of_cards()
    {
        (script.TakesPart, script.OwnBoard) = (false, static _ => { });
        script.Open("TLMN");
        Assert.Equal(3, Host.Find("buttons").FindUpwards<TLMNControler>()!.Seats.Count(static seat => seat.Player != null));
    }
}
