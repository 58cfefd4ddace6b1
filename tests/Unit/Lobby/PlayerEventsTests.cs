/*
 * Checks how the client handles messages that the server sends unasked: balance changes,
 * invitations and the count of unread messages. Cashier.Pay changes the account and lets the
 * server report it, while SendEvent writes a message by hand and leaves the account alone. The
 * effect is then read from the lobby's labels, from the client's session or from a small recording
 * table. Time passes only when a test advances the host, so an animation can be examined halfway
 * through.
 */
using System.Diagnostics;
using Korval.Common;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Lobby;

public sealed class PlayerEventsTests : LobbyFixture
{
    /// <summary>
    /// Stands in for a card game's table and records what it is told about balances. It becomes the
    /// registry's current table when its node is created and stays so until it is destroyed.
    /// </summary>
    private sealed class Table : Component, ICardTable
    {
        public List<string> BalanceChanges { get; } = [];
        public void HandleNotEnoughGold() { }

        protected override void OnCreated() => Host.Get<GameRegistry>().SetCurrentTable(this, UntilDestroyed);
        public void balanceChanged(int slot, long chip, long man) => BalanceChanges.Add($"{slot}: {chip} {man}");
        public void showChatPanels(string sender, string text, string emoticon) { }
    }

    [Fact]
    public void The_balance_animation_continues_to_a_newly_received_balance()
    {
        // The balance goes from 1,000,000 to 3,000,999,000, beyond the range of an int. After
        // about half of the two seconds that the count takes, the label should show about half of
        // that.
        Account account = LogIn(gold: 1_000_000);
        Client.Server.Cashier.Pay(account, 2_999_999_000);
        Host.Advance(1.05);
        long shownBalance = AppUtil.ParseThousands(GetText("player/gold/amount"));
        Assert.InRange(shownBalance, 1_400_000_000, 1_600_000_000);

        // The new target is 2,500,999,000. A label that jumped there would exceed the upper bound
        // below, and one that started again from a lower amount would miss the lower bound.
        Client.Server.Cashier.Pay(account, -500_000_000);
        Host.Advance(0.1);
        Assert.InRange(AppUtil.ParseThousands(GetText("player/gold/amount")), shownBalance, 2_000_000_000); // the count continues from the shown balance
        Host.Advance(2);
        Assert.Equal("2,500,999,000", GetText("player/gold/amount"));
    }

    [Fact]
    public void Many_balance_updates_are_processed_quickly()
    {
        LogIn(gold: 1_000);
        // Taken before the flood and compared at the end. If each of the 200,000 updates left a
        // tween or an owned object behind, the count would grow by far more than the 5 allowed.
        int itemCount = Host.OwnedObjectAndTweenCount;
        Stopwatch stopwatch = Stopwatch.StartNew();
        for (int i = 1; i <= 200_000; i++)
        {
            Client.Connection!.Session!.SendEvent("BALANCE_CHANGED", message => message.WriteByte(-1).WriteLong(i).WriteLong(0));
            // This runs a frame ten times in total. The last time is at i = 200,000, so the final
            // message has been followed by a frame when the stopwatch is read.
            if (i % 20_000 == 0) // the server closes the connection if too many messages are waiting
            {
                Host.RunFrame();
            }
        }

        Assert.True(stopwatch.Elapsed.TotalSeconds < 15, $"{stopwatch.Elapsed.TotalSeconds} s");
        Host.Advance(2.1);
        Assert.Equal("200,000", GetText("player/gold/amount"));
        Assert.InRange(Host.OwnedObjectAndTweenCount, 0, itemCount + 5);
    }

    [Fact]
    public void The_balance_label_can_return_to_an_earlier_amount()
    {
        Account account = LogIn(gold: 10_000);
        Client.Server.Cashier.Pay(account, -500);
        Host.Advance(2.1);
        // Sets the session's value and raises its event directly. The label has gone from 10,000
        // to 9,500 and must count back, although it has shown the target amount before.
        Client.Session.chipBalance = 10_000; // as after a new profile
        Client.Session.BalanceChanged.Raise("chip");
        Host.Advance(2.1);
        Assert.Equal("10,000", GetText("player/gold/amount"));
    }

    [Fact]
    public void Balance_changes_reach_the_table_and_the_session()
    {
        Account account = LogIn(gold: 5_000);
        GoTo("Elsewhere");
        Table table = new();
        Host.Show(new Node("table", Box.FillParent, table));
        Client.Server.Cashier.Pay(account, 1_000);
        // Slot 2 is not the player's own report, which arrives with slot -1. The table hears of
        // both, but the session keeps 6,000 and does not take over the 77.
        Client.Connection!.Session!.SendEvent("BALANCE_CHANGED", message => message.WriteByte(2).WriteLong(77).WriteLong(8));
        Host.Advance(0.1);
        Assert.Equal(["-1: 6000 0", "2: 77 8"], table.BalanceChanges);
        Assert.Equal((6_000, 5_000), (Client.Session.chipBalance, Client.Session.previousChipBalance));
    }

    [Fact]
    public void Invitations_are_reported_unless_the_player_has_disabled_them()
    {
        LogIn();
        List<Invitation> invitations = [];
        Client.Session.InvitationReceived.Listen(new(Host.Root), invitations.Add);
        Invite();
        Host.Engine.Preferences.Set("invite", 1);
        Invite();
        // Two invitations were sent and one is expected, because the preference was set in
        // between. The zero byte written before the final 9 has no counterpart in the Invitation.
        Assert.Equal([new Invitation("haiau", 2, 31, "mật khẩu", 9)], invitations);

        void Invite()
        {
            Client.Connection!.Session!.SendEvent("INVITE", message => message.WriteAsciiString("haiau").WriteByte(2).WriteShort(31).WriteString("mật khẩu").WriteByte(0).WriteByte(9));
            Host.Advance(0.1);
        }
    }

    [Fact]
    public void The_unread_badge_is_still_shown_after_returning_to_the_lobby()
    {
        LogIn();
        SendUnreadCount(4);
        Assert.Equal("1+", GetText("player/inbox/badge"));
        GoTo("Elsewhere");
        GoTo("Lobby");
        // No new event has arrived since the lobby was rebuilt, so the badge must come from a
        // count that outlived the scene. A count of 4 is shown as "1+".
        Assert.Equal("1+", GetText("player/inbox/badge"));
        SendUnreadCount(0);
        Assert.Equal(0, Host.Find("player/inbox/badge").EffectiveOpacity);

        void SendUnreadCount(int count)
        {
            Client.Connection!.Session!.SendEvent("PM.UNREAD", message => message.WriteInt(count));
            Host.Advance(0.1);
        }
    }

    [Fact]
    public void Truncated_server_events_are_ignored()
    {
        // Without this the test host would object to the damaged messages, which are the point of
        // the test.
        Host.AllowsInvalidFrames = true;
        LogIn();
        Host.Advance(1);
        (long gold, int unread) = (Client.Session.chipBalance, Client.Session.unreadMessages);
        (string Command, Action<OutgoingRequest> Write)[] events =
        [
            ("BALANCE_CHANGED", static message => message.WriteByte(-1).WriteLong(5).WriteLong(5)),
            ("MINIGAME.POT_CHANGED", static message => message.WriteByte(0).WriteByte(1).WriteString("rozorez").WriteByte(1).WriteInt(10000).WriteInt(5)),
            ("GAME.EXIT", static message => message.WriteByte(0).WriteLong(1).WriteString("war")),
            ("INVITE", static message => message.WriteAsciiString("haiau").WriteByte(2).WriteShort(31).WriteString("x").WriteByte(0).WriteByte(9)),
            ("PM.UNREAD", static message => message.WriteInt(3)),
        ];
        int frameLength = 0;
        // The lambda reads frameLength whenever a frame is sent, so changing the loop variable
        // below changes the cut. Math.Min leaves frames alone that are already shorter.
        Client.Server.Options.AlterFrame = frame => frame[..Math.Min(frame.Length, frameLength)];
        foreach ((string command, Action<OutgoingRequest> write) in events)
        {
            OutgoingRequest message = new(command);
            write(message);
            // The lengths run from 2 to one byte less than the whole message, so no event arrives
            // complete. The message built above serves only to measure that length.
            for (frameLength = 2; frameLength < message.ToBytes(CommandTable.Standard).Length; frameLength++)
            {
                Client.Connection!.Session!.SendEvent(command, write);
                Host.RunFrame();
            }
        }

        // A handler that stored values while still reading would leave a 5 in the balance or a 3
        // in the unread count.
        Assert.Equal((gold, unread), (Client.Session.chipBalance, Client.Session.unreadMessages));
        Assert.Empty(ShownMessages);
    }
}
