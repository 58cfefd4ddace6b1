using System.Diagnostics;
using Korval.Common;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Lobby;

public sealed class PlayerEventsTests : LobbyFixture
{
    private sealed class Table : Component, ICardTable
    {
        public List<string> Heard { get; } = [];
        public void HandleNotEnoughGold() { }

        protected override void OnCreated() => Host.Get<GameRegistry>().Show(this, UntilDestroyed);
        public void balanceChanged(int slot, long chip, long man) => Heard.Add($"{slot}: {chip} {man}");
        public void showChatPanels(string sender, string text, string emoticon) { }
    }

    [Fact]
    public void A_balance_that_changes_in_mid_count_ends_on_the_newest()
    {
        Account account = LogIn(gold: 1_000_000);
        Client.Server.Pay(account, 2_999_999_000);
        Host.Advance(1.05);
        long middle = AppUtil.ParseThousands(TextOf("player/gold/amount"));
        Assert.InRange(middle, 1_400_000_000, 1_600_000_000);

        Client.Server.Pay(account, -500_000_000);
        Host.Advance(0.1);
        Assert.InRange(AppUtil.ParseThousands(TextOf("player/gold/amount")), middle, 2_000_000_000); // goes on from there
        Host.Advance(2);
        Assert.Equal("2,500,999,000", TextOf("player/gold/amount"));
    }

    [Fact]
    public void A_flood_of_balances_holds_nothing_up()
    {
        LogIn(gold: 1_000);
        int held = Host.StillHeld;
        Stopwatch watch = Stopwatch.StartNew();
        for (int i = 1; i <= 200_000; i++)
        {
            Client.Link!.Session!.Push("BALANCE_CHANGED", note => note.WriteByte(-1).WriteLong(i).WriteLong(0));
            if (i % 20_000 == 0) // more than that at once ends the link
            {
                Host.Frame();
            }
        }

        Assert.True(watch.Elapsed.TotalSeconds < 15, $"{watch.Elapsed.TotalSeconds} s");
        Host.Advance(2.1);
        Assert.Equal("200,000", TextOf("player/gold/amount"));
        Assert.InRange(Host.StillHeld, 0, held + 5);
    }

    [Fact]
    public void A_balance_that_comes_back_to_an_earlier_one_is_shown()
    {
        Account account = LogIn(gold: 10_000);
        Client.Server.Pay(account, -500);
        Host.Advance(2.1);
        Client.Session.chipBalance = 10_000; // as a new profile tells it
        Client.Session.BalanceChanged.Raise("chip");
        Host.Advance(2.1);
        Assert.Equal("10,000", TextOf("player/gold/amount"));
    }

    [Fact]
    public void A_table_hears_of_every_seat_and_the_own_balance_is_kept_far_from_the_lobby()
    {
        Account account = LogIn(gold: 5_000);
        GoTo("Elsewhere");
        Table table = new();
        Host.Show(new Node("table", Box.FillParent, table));
        Client.Server.Pay(account, 1_000);
        Client.Link!.Session!.Push("BALANCE_CHANGED", note => note.WriteByte(2).WriteLong(77).WriteLong(8));
        Host.Advance(0.1);
        Assert.Equal(["-1: 6000 0", "2: 77 8"], table.Heard);
        Assert.Equal((6_000, 5_000), (Client.Session.chipBalance, Client.Session.previousChipBalance));
    }

    [Fact]
    public void Invitations_reach_the_table_list_unless_the_player_wants_none()
    {
        LogIn();
        List<Invitation> heard = [];
        Client.Session.InvitationReceived.Listen(new(Host.Root), heard.Add);
        Invite();
        Host.Engine.Preferences.Set("invite", 1);
        Invite();
        Assert.Equal([new Invitation("haiau", 2, 31, "mật khẩu", 9)], heard);

        void Invite()
        {
            Client.Link!.Session!.Push("INVITE", note => note.WriteAsciiString("haiau").WriteByte(2).WriteShort(31).WriteString("mật khẩu").WriteByte(0).WriteByte(9));
            Host.Advance(0.1);
        }
    }

    [Fact]
    public void Unread_messages_show_on_the_inbox_also_after_a_game()
    {
        LogIn();
        Unread(4);
        Assert.Equal("1+", TextOf("player/inbox/badge"));
        GoTo("Elsewhere");
        GoTo("Lobby");
        Assert.Equal("1+", TextOf("player/inbox/badge"));
        Unread(0);
        Assert.Equal(0, Host.Find("player/inbox/badge").Visibility);

        void Unread(int count)
        {
            Client.Link!.Session!.Push("PM.UNREAD", note => note.WriteInt(count));
            Host.Advance(0.1);
        }
    }

    [Fact]
    public void Events_cut_at_any_length_change_nothing()
    {
        Host.OddFrames = true;
        LogIn();
        Host.Advance(1);
        (long gold, int unread) = (Client.Session.chipBalance, Client.Session.unreadMessages);
        (string Command, Action<OutgoingRequest> Write)[] events =
        [
            ("BALANCE_CHANGED", static note => note.WriteByte(-1).WriteLong(5).WriteLong(5)),
            ("MINIGAME.POT_CHANGED", static note => note.WriteByte(0).WriteByte(1).WriteString("rozorez").WriteByte(1).WriteInt(10000).WriteInt(5)),
            ("GAME.EXIT", static note => note.WriteByte(0).WriteLong(1).WriteString("war")),
            ("INVITE", static note => note.WriteAsciiString("haiau").WriteByte(2).WriteShort(31).WriteString("x").WriteByte(0).WriteByte(9)),
            ("PM.UNREAD", static note => note.WriteInt(3)),
        ];
        int cut = 0;
        Client.Server.Options.AlterFrame = frame => frame[..Math.Min(frame.Length, cut)];
        foreach ((string command, Action<OutgoingRequest> write) in events)
        {
            OutgoingRequest whole = new(command);
            write(whole);
            for (cut = 2; cut < whole.ToBytes(CommandTable.Standard).Length; cut++)
            {
                Client.Link!.Session!.Push(command, write);
                Host.Frame();
            }
        }

        Assert.Equal((gold, unread), (Client.Session.chipBalance, Client.Session.unreadMessages));
        Assert.Empty(Said);
    }
}
