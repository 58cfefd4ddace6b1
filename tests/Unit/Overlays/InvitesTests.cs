using Korval.Common;
using Korval.Practice;

namespace Korval.Tests.Overlays;

public sealed class InvitesTests : OverlayTest
{
    private void PlayersOfTheZone(int count) => Client.Server.OnPlayerCommand("LIST_ZONE_PLAYER", (session, _) => session.Reply("LIST_ZONE_PLAYER", reply =>
    {
        reply.WriteShort(count);
        for (int i = 0; i < count; i++)
        {
            reply.WriteLong(i).WriteAsciiString("player" + i).WriteByte(0).WriteLong(0).WriteLong(0).WriteLong(0).WriteShort(0).WriteAsciiString("").WriteShort(0);
        }
    }));

    [Fact]
    public void Some_players_are_invited_and_then_there_is_a_pause()
    {
        PlayersOfTheZone(30);
        List<string> invited = Watch("INVITE", static request => request.ReadAsciiString());
        IInvites invites = Host.Engine.Get<IInvites>();
        invites.sendInvite();
        Host.Advance(1);
        Assert.InRange(invited.Count, 1, 10);
        Assert.Equal(["Gửi lời mời thành công"], Said);

        invites.sendInvite();
        Assert.Equal("Bạn phải chờ 10 giây nữa mới có thể tiếp tục mời người chơi khác.", Said[^1]);
        Host.Advance(9.5);
        PlayersOfTheZone(0);
        invites.sendInvite();
        Host.Advance(0.2);
        Assert.Equal("Gửi lời mời thành công!", Said[^1]);

        Host.Engine.Scenes.Add("TableList", static () => new("list"));
        Host.Engine.Scenes.Load("TableList");
        Host.Frame();
        Said.Clear();
        invites.sendInvite();
        Host.Advance(0.2);
        Assert.Equal(["Gửi lời mời thành công!"], Said);
    }

    [Theory]
    [InlineData("Bàn đã đủ người.", "Bàn đã đủ người.")]
    [InlineData("Người chơi này không đủ chip để vào bàn.", "Gửi lời mời thành công")]
    public void Refused_invitations_are_told_once(string refusal, string told)
    {
        PlayersOfTheZone(30);
        int invited = 0;
        Client.Server.OnPlayerCommand("INVITE", (_, _) =>
        {
            invited++;
            throw new RefusedException(refusal);
        });
        Host.Engine.Get<IInvites>().sendInvite();
        Host.Advance(1);
        Assert.InRange(invited, 2, 10);
        Assert.Equal([told], Said);
    }

    [Fact]
    public void Who_is_refused_may_invite_at_once()
    {
        PlayersOfTheZone(0);
        IInvites invites = Host.Engine.Get<IInvites>();
        Client.Server.Options.ShouldRefuse = static _ => true;
        invites.sendInvite();
        Host.Advance(0.2);
        Client.Server.Options.ShouldRefuse = null;
        invites.sendInvite();
        Host.Advance(0.2);
        Assert.Equal("Gửi lời mời thành công!", Said[^1]);
    }

    [Theory]
    [InlineData("")]
    [InlineData("Người chơi này không đủ chip để vào bàn.")]
    public void Nobody_is_asked_to_a_table_that_has_been_left_nor_told_of_it(string refusal)
    {
        PlayersOfTheZone(30);
        List<string> invited = [];
        Client.Server.OnPlayerCommand("INVITE", (session, request) =>
        {
            invited.Add(request.ReadAsciiString());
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
        Node table = Host.Show(new("table", Box.FillParent, new SpokenTable()));
        Host.Engine.Get<IInvites>().sendInvite();
        Host.Advance(0.5);
        table.Destroy();
        Host.Engine.Scenes.Add("TableList", static () => new("list"));
        Host.Engine.Scenes.Load("TableList");
        Host.Advance(15);
        Assert.Single(invited);
        Assert.Empty(Said);
    }

    [Fact]
    public void A_link_that_breaks_among_the_invitations_is_told_once()
    {
        PlayersOfTheZone(30);
        Client.Server.OnPlayerCommand("INVITE", static (session, _) => session.Disconnect());
        Host.Engine.Get<IInvites>().sendInvite();
        Host.Advance(1);
        Assert.Equal(["disconnected"], Said);
    }
}
