using Korval.Net;

namespace Korval.Tests.Practice;

public sealed class FriendsTests() : ServerFixture(1)
{
    [Fact]
    public void Friend_and_report_commands_refuse_invalid_requests()
    {
        WirePlayer player = new(server, "maytrang"), other = new(server, "havy");
        void WriteFriend(OutgoingRequest request) => request.WriteLong(other.Account.Id).WriteAsciiString("havy");
        bool IsFriend()
        {
            IncomingMessage profile = player.Ask("PLAYER_PROFILE", request => request.WriteLong(other.Account.Id).WriteByte(15).WriteAsciiString(""));
            int lastField = 0;
            while (profile.RemainingBytes > 0)
            {
                lastField = profile.ReadByte();
            }

            return lastField == 1;
        }

        player.Ask("FRIEND.CREATE", WriteFriend);
        Assert.NotEmpty(player.Refused("FRIEND.CREATE", WriteFriend));
        Assert.True(IsFriend());
        player.Ask("FRIEND.DELETE", WriteFriend);
        Assert.False(IsFriend());

        player.Ask("REPORT_ABUSE", request => request.WriteLong(other.Account.Id).WriteAsciiString("havy").WriteString("Cố tình bỏ lượt"));
        Assert.NotEmpty(player.Refused("REPORT_ABUSE", request => request.WriteLong(player.Account.Id).WriteAsciiString("maytrang").WriteString("Tôi")));
        Assert.NotEmpty(player.Refused("FEEDBACK", static request => request.WriteString("  ")));
        Assert.NotEmpty(player.Refused("EVENT.DETAIL", static request => request.WriteInt(99)));
    }
}
