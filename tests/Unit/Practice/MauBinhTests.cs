using Korval.CardTable;
using Korval.Net;
using Korval.Practice;
using Korval.Practice.MauBinh;

namespace Korval.Tests.Practice;

public sealed class MauBinhTests() : ServerFixture(4)
{
    private static Hand Hand(string cards) => new(cards.Split(' ').Select(Card.Parse));

    [Theory]
    [InlineData("A♠ K♠ 9♠ 5♠ 3♠ 7♥ 7♦ 5♦ 5♣ 8♥ 2♥ 3♣ 9♥", "K♦ K♥ K♣ 2♦ 2♠ 8♠ 8♦ 4♥ 4♦ 6♥ Q♥ Q♦ J♥", "-1 -1 -1 -3")]
    [InlineData("A♠ K♠ 9♠ 5♠ 3♠ 7♥ 7♦ 5♦ 5♣ 8♥ A♥ 3♣ 9♥", "A♦ K♦ 9♦ 5♥ 4♠ 8♠ 8♦ 4♥ 4♦ 6♥ A♣ 3♥ 9♣", "1 -1 0 0")]
    [InlineData("8♥ 8♠ 8♦ 8♣ 2♥ 7♥ 7♦ 7♠ 5♣ 5♥ 3♥ 3♣ 3♠", "A♠ K♠ 9♠ 5♠ 4♠ 9♥ 9♦ 5♦ 4♣ J♥ Q♥ Q♣ 9♣", "4 2 3 9")]
    public void Rare_rows_win_more_and_all_three_count_twice(string one, string other, string chi)
    {
        HandComparison duel = new(Hand(one), Hand(other));
        Assert.Equal(chi, $"{string.Join(' ', duel.RowPoints)} {duel.SweepBonus}");
        Assert.Equal(-duel.TotalPoints, duel.Reversed.TotalPoints);
    }

    [Theory]
    [InlineData("2♥ 3♠ 4♦ 5♠ 6♥ 7♠ 8♥ 9♦ 10♥ J♠ Q♦ K♥ A♠", SpecialHand.FullStraight)]
    [InlineData("2♥ 3♥ 4♥ 5♥ 6♥ 7♥ 8♥ 9♥ 10♥ J♥ Q♥ K♥ A♥", SpecialHand.FullStraightFlush)]
    [InlineData("2♥ 2♠ 4♦ 4♠ 6♥ 6♠ 8♥ 8♦ 8♠ 8♣ Q♦ Q♥ A♠", SpecialHand.SixPair)]
    [InlineData("2♥ 2♠ 4♦ 4♠ 6♥ 6♠ 8♥ 8♦ 9♠ 9♣ Q♦ Q♥ Q♠", SpecialHand.FivePairAndATriple)]
    [InlineData("A♥ 9♥ 8♥ 4♥ 2♥ K♠ 9♠ 8♠ 4♠ 2♠ 3♦ 7♦ J♦", SpecialHand.AllFlush)]
    [InlineData("8♥ 9♠ 10♥ J♦ Q♥ A♠ 2♦ 3♠ 4♠ 5♠ 6♦ 7♥ 8♦", SpecialHand.AllStraight)]
    [InlineData("A♥ 2♠ 3♥ 4♦ 5♥ 8♠ 9♦ 10♠ J♠ Q♠ 6♦ 7♥ 8♦", SpecialHand.None)] // fouled
    public void Special_hands_are_known(string cards, SpecialHand special) => Assert.Equal(special, Hand(cards).Special);

    [Theory]
    [InlineData("10 -10", "1 4")]
    [InlineData("30 -10 -10 -10", "1 4 4 4")]
    [InlineData("20 20 -10 -30", "1 1 3 4")]
    [InlineData("0 0", "1 1")]
    public void Equals_share_a_place(string gold, string places) => Assert.Equal(places, string.Join(' ', MauBinhTable.RankResults([.. gold.Split(' ').Select(long.Parse)])));

    [Fact]
    public void Bots_arrange_legally_and_better_than_chance()
    {
        Random random = new(1);
        int won = 0, toTheBest = 0;
        for (int i = 0; i < 60; i++)
        {
            Card[] deck = Card.CreateShuffledDeck(random);
            Hand arranged = HandArranger.Arrange(deck[..13]), dealt = Korval.Practice.MauBinh.Hand.Deal(deck[13..26], random);
            Assert.False(arranged.IsFouled && arranged.Special == SpecialHand.None);
            Assert.False(dealt.IsFouled);
            Assert.Equal(deck[..13].Order(Comparer<Card>.Create((one, other) => one.Code - other.Code)), arranged.Cards.OrderBy(card => card.Code));
            won += new HandComparison(arranged, dealt).TotalPoints;
            toTheBest += new HandComparison(HandArranger.Arrange(deck[26..39]), HandArranger.Arrange(deck[39..], () => random.Next(30) == 0)).TotalPoints;
        }

        Assert.True(won > 120, $"{won} chi");
        Assert.InRange(toTheBest, 30, 180); // who is careless loses some
    }

    private void Until(Func<bool> condition)
    {
        for (double waited = 0; !condition(); waited += 0.25)
        {
            Assert.True(waited < 300, "It does not come.");
            server.Advance(0.25);
        }
    }

    private static int[] OwnCards(IncomingMessage start, int slot)
    {
        TableSnapshot.SkipPoints(start);
        IReadOnlyList<CardGroup> board = CardGroup.ReadBoard(start);
        Assert.Equal(0, start.RemainingBytes);
        Assert.All(board, group => Assert.Equal((group.Slot == slot, group.Kind < 3 ? 5 : 3), (group.Cards != null, group.Count)));
        return [.. board.Where(group => group.Slot == slot).OrderBy(group => group.Kind).SelectMany(group => group.Cards!)];
    }

    private static void Submit(OutgoingRequest request, params int[][] rows)
    {
        request.WriteByte(rows.Length);
        Array.ForEach(rows, row => request.WriteByteList(row));
    }

    /// <summary>He hears of it: his client sends what he has arranged in time.</summary>
    [Fact]
    public void Who_has_slept_twice_has_half_a_minute_to_arrange_his_hand()
    {
        WirePlayer player = new(server, "maytrang");
        player.Join("maubinh", 2);
        player.Ask("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        List<int> left = [];
        while (left.Count < 3)
        {
            player.Forget();
            Until(() => player.Names.Contains("GAMEOVER"));
            Turn last = player.Heard("SET_TURN").Select(Turn.Read).LastOrDefault(static turn => turn.Slot == -1 && turn.Seconds > 0);
            left.AddRange(last.Seconds > 0 ? [last.Seconds - last.ElapsedSeconds] : []); // nobody arranges a hand that wins as it was dealt
        }

        Assert.Equal([120, 120, 30], left);
    }

    /// <summary>Five seconds before the end clients send a hand by themselves.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_hand_that_comes_at_the_last_moment_is_arranged_by_the_house_unless_its_player_has_moved_a_card(bool hasMoved)
    {
        WirePlayer player = new(server, "maytrang");
        player.Join("maubinh");
        int slot = player.Look().MySlot;
        Until(() => player.Heard("SET_TURN").Any(static note => Turn.Read(note) is { Slot: -1, Seconds: 120 }));
        int[] cards = OwnCards(player.Heard("START_MATCH")[^1], slot);
        if (hasMoved)
        {
            (cards[0], cards[1]) = (cards[1], cards[0]);
        }

        server.Advance(116);
        player.Ask("SUBMIT", request => Submit(request, cards[..5], cards[5..10], cards[10..]));
        Until(() => player.Names.Contains("SHOW_PLAYER_CARD"));
        List<int> shown = player.Heard("SHOW_PLAYER_CARD").Select(static note => (Slot: note.ReadByte(), Cards: note.ReadByteList())).First(hand => hand.Slot == slot).Cards;
        Assert.Equal(hasMoved, cards.SequenceEqual(shown));
    }

    [Fact]
    public void A_match_takes_one_legal_hand_from_each_and_pays_what_it_has_shown()
    {
        WirePlayer player = new(server, "maytrang");
        player.Join("maubinh", 2);
        int slot = TableSnapshot.Read(player.Ask("GET_TABLE_DATA_EX", request => request.WriteAsciiString(""))).MySlot;
        player.Refused("SUBMIT", request => Submit(request));
        Until(() => player.Names.Contains("START_MATCH"));
        int[] cards = OwnCards(player.Heard("START_MATCH")[0], slot);

        player.Refused("SUBMIT", request => Submit(request, cards[..5], cards[5..10]));
        player.Refused("SUBMIT", request => Submit(request, cards[..3], cards[3..8], cards[8..]));
        player.Refused("SUBMIT", request => Submit(request, [.. cards[..4], cards[5]], cards[5..10], cards[10..]));
        player.Refused("SUBMIT", request => Submit(request, [.. cards[..4], 99], cards[5..10], cards[10..]));
        Hand turned = new([.. cards[5..10].Concat(cards[..5]).Concat(cards[10..]).Select(code => new Card(code))]);
        if (turned.IsFouled)
        {
            Assert.Equal("Bài lủng. Vui lòng xếp lại bài", player.Refused("SUBMIT", request => Submit(request, cards[5..10], cards[..5], cards[10..])));
        }

        player.Ask("SUBMIT", request => Submit(request, cards[..5], cards[5..10], cards[10..]));
        player.Refused("SUBMIT", request => Submit(request, cards[..5], cards[5..10], cards[10..]));
        Until(() => player.Names.Contains("DROP"));
        server.SendBalance(player.Account); // he has won or lost elsewhere: the hands are still compared
        Assert.Equal(Accounts.InitialGold, player.Heard("BALANCE_CHANGED").Select(static note => (note.ReadByte(), note.ReadLong()).Item2).Last());
        Until(() => player.Names.Contains("GAMEOVER"));

        string[] told = ["SHOW_PLAYER_CARD", "DROP", "BALANCE_CHANGED", "GAMEOVER"];
        string[] names = [.. player.Names.Where(told.Contains).Distinct()];
        Assert.Equal(told, names[..2].Concat(names[2..].Order())); // in either order, but each gives the end away
        Dictionary<int, int> chi = [];
        IncomingMessage drop = player.Heard("DROP")[0];
        drop.ReadByte();
        foreach ((int who, int total) in drop.ReadList(static row =>
        {
            int who = row.ReadByte();
            row.ReadAsciiString();
            row.ReadAsciiString();
            int extra = row.ReadByte();
            return (who, extra + row.ReadList(static band => (band.ReadByte(), band.ReadString(), band.ReadByte())).Sum(static band => band.Item3));
        }))
        {
            chi[who] = chi.GetValueOrDefault(who) + total;
        }

        List<MatchResult> results = MatchResult.ReadAll(player.Heard("GAMEOVER")[0]);
        Assert.Equal(0, results.Sum(result => result.Money));
        Assert.Equal(chi, results.ToDictionary(result => result.Slot, result => (int)(result.Money / 1_000)));
        Assert.Equal(Accounts.InitialGold + results.Find(result => result.Slot == slot).Money, player.Account.Gold);
    }

    [Fact]
    public void Whoever_leaves_or_sleeps_does_not_stop_the_others()
    {
        WirePlayer sleeper = new(server, "maytrang"), runner = new(server, "haiau");
        sleeper.Join("maubinh");
        runner.Join("maubinh");
        sleeper.Ask("GET_TABLE_DATA_EX", request => request.WriteAsciiString(""));
        Until(() => sleeper.Names.Contains("START_MATCH"));
        string path = runner.Session.Path;
        runner.GoUp();
        server.Advance(5);
        runner.Forget();
        runner.Ask("ENTER_PLACE", request => request.WriteAsciiString(path).WriteString("").WriteByte(1));
        int slot = TableSnapshot.Read(runner.Ask("GET_TABLE_DATA_EX", request => request.WriteAsciiString(""))).MySlot;
        Assert.Contains(runner.Heard("SET_PLAYER_ATTR"), note => note.ReadByte() == slot); // his hand has been arranged for him
        runner.GoUp();
        Until(() => sleeper.Heard("GAMEOVER").Length == 2);
        Assert.Equal(2, sleeper.Heard("DROP").Length + sleeper.Heard("SHOW_PLAYER_CARD").Count(static note =>
        {
            note.ReadByte();
            note.ReadByteList();
            return note.ReadAsciiString().Length > 0;
        }));
    }
}
