/*
 * Sends table invitations through IInvites against the practice server, whose LIST_ZONE_PLAYER and
 * INVITE handlers each test sets up first. sendInvite leads to a request for the player list and
 * then to separate INVITE requests spread over time, so the tests advance the host before they
 * count requests or messages. They cover the cooldown, refusals, leaving the table and a lost
 * connection.
 */
using Korval.Common;
using Korval.Practice;

namespace Korval.Tests.Overlays;

public sealed class InvitesTests : OverlayTest
{
    /// <summary>
    /// Calling this again within a test changes the answer for later requests. The players are
    /// named player0, player1 and so on; with a count of 0 the reply ends after the count.
    /// </summary>
    private void SetInvitablePlayerCount(int count) => Client.Server.OnPlayerCommand("LIST_ZONE_PLAYER", (session, _) => session.Reply("LIST_ZONE_PLAYER", reply =>
    {
        reply.WriteShort(count);
        for (int i = 0; i < count; i++)
        {
            reply.WriteLong(i).WriteAsciiString("player" + i).WriteByte(0).WriteLong(0).WriteLong(0).WriteLong(0).WriteShort(0).WriteAsciiString("").WriteShort(0);
        }
    }));

    [Fact]
    public void Inviting_players_starts_a_cooldown()
    {
        SetInvitablePlayerCount(30);
        List<string> invited = RecordRequests("INVITE", static request => request.ReadAsciiString());
        IInvites invites = Host.Engine.Get<IInvites>();
        invites.sendInvite();
        Host.Advance(1);
        Assert.InRange(invited.Count, 1, 10);
        Assert.Equal(["Gửi lời mời thành công"], Messages);

        invites.sendInvite();
        Assert.Equal("Bạn phải chờ 10 giây nữa mới có thể tiếp tục mời người chơi khác.", Messages[^1]);
        // The announced 10 seconds are rounded up, as 9.5 must be enough.
        Host.Advance(9.5);
        // With nobody to invite, the message ends in an exclamation mark, which tells it apart
        // from the one after real invitations.
        SetInvitablePlayerCount(0);
        invites.sendInvite();
        Host.Advance(0.2);
        Assert.Equal("Gửi lời mời thành công!", Messages[^1]);

        // Loading another scene ends the cooldown: the next attempt comes well under a second
        // after the last one and must still be accepted.
        Host.Engine.Scenes.Add("TableList", static () => new("list"));
        Host.Engine.Scenes.Load("TableList");
        Host.RunFrame();
        Messages.Clear();
        invites.sendInvite();
        Host.Advance(0.2);
        Assert.Equal(["Gửi lời mời thành công!"], Messages);
    }

    /// <summary>
    /// A full table concerns all further invitations, so its refusal is shown. A refusal that
    /// concerns one player is swallowed, and the usual success message appears.
    /// </summary>
    [Theory]
    [InlineData("Bàn đã đủ người.", "Bàn đã đủ người.")]
    [InlineData("Người chơi này không đủ chip để vào bàn.", "Gửi lời mời thành công")]
    public void Refused_invitations_show_only_one_message(string refusal, string expectedMessage)
    {
        SetInvitablePlayerCount(30);
        int invited = 0;
        Client.Server.OnPlayerCommand("INVITE", (_, _) =>
        {
            invited++;
            throw new RefusedException(refusal);
        });
        Host.Engine.Get<IInvites>().sendInvite();
        Host.Advance(1);
        // At least two refusals are needed, or a single message would prove nothing.
        Assert.InRange(invited, 2, 10);
        Assert.Equal([expectedMessage], Messages);
    }

    [Fact]
    public void Players_can_invite_again_immediately_if_the_server_refused_the_request()
    {
        SetInvitablePlayerCount(0);
        IInvites invites = Host.Engine.Get<IInvites>();
        // Refuses every command, so even the player list fails and no cooldown may start.
        Client.Server.Options.ShouldRefuseCommand = static _ => true;
        invites.sendInvite();
        Host.Advance(0.2);
        Client.Server.Options.ShouldRefuseCommand = null;
        invites.sendInvite();
        Host.Advance(0.2);
        Assert.Equal("Gửi lời mời thành công!", Messages[^1]);
    }

    [Theory]
    [InlineData("")]
    [InlineData("Người chơi này không đủ chip để vào bàn.")]
    public void No_more_invitations_are_sent_after_leaving_the_table(string refusal)
    {
        SetInvitablePlayerCount(30);
        List<string> invited = [];
        Client.Server.OnPlayerCommand("INVITE", (session, request) =>
        {
            invited.Add(request.ReadAsciiString());
            // The answer comes after one second but the table is destroyed after half a second, so
            // the first invitation is still open when the player leaves.
            Client.Server.Clock.After(1, () =>
            {
                if (refusal.Length > 0)
                {
                    session.Refuse("INVITE", refusal);
                }
                else
                {
                    session.Reply("INVITE");
                }
            });
        });
        Node table = Host.Show(new("table", Box.FillParent, new RecordingCardTable()));
        Host.Engine.Get<IInvites>().sendInvite();
        Host.Advance(0.5);
        table.Destroy();
        Host.Engine.Scenes.Add("TableList", static () => new("list"));
        Host.Engine.Scenes.Load("TableList");
        // Long enough for the late answer to arrive and for further invitations to go out if they
        // had not been stopped.
        Host.Advance(15);
        Assert.Single(invited);
        Assert.Empty(Messages);
    }

    [Fact]
    public void A_disconnection_during_invitations_is_reported_once()
    {
        SetInvitablePlayerCount(30);
        Client.Server.OnPlayerCommand("INVITE", static (session, _) => session.Disconnect());
        Host.Engine.Get<IInvites>().sendInvite();
        Host.Advance(1);
        Assert.Equal(["disconnected"], Messages);
    }
}
