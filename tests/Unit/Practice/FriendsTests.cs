/*
 * Has one player befriend, unfriend and report another, and checks that a repeated friend request,
 * a report about oneself, blank feedback and an unknown event number are each answered with a
 * reason for the refusal.
 */
using Korval.Net;

namespace Korval.Tests.Practice;

public sealed class FriendsTests() : ServerFixture(1)
{
    [Fact]
    public void Invalid_friend_requests_and_reports_are_refused()
    {
        TestPlayer player = new(server, "maytrang"), other = new(server, "havy");
        void WriteFriend(OutgoingRequest request) => request.WriteLong(other.Account.Id).WriteAsciiString("havy");
        bool IsFriend()
        {
            // The friend flag is the last byte of the profile, so all bytes are read and the last
            // one is kept; an empty reply would count as no friend.
            IncomingMessage profile = player.Request("PLAYER_PROFILE", request => request.WriteLong(other.Account.Id).WriteByte(15).WriteAsciiString(""));
            int lastField = 0;
            while (profile.RemainingBytes > 0)
            {
                lastField = profile.ReadByte();
            }

            return lastField == 1;
        }

        player.Request("FRIEND.CREATE", WriteFriend);
        Assert.NotEmpty(player.GetRefusal("FRIEND.CREATE", WriteFriend));
        Assert.True(IsFriend());
        player.Request("FRIEND.DELETE", WriteFriend);
        Assert.False(IsFriend());

        // This report must be accepted, which shows that the next one is refused for naming the
        // sender.
        player.Request("REPORT_ABUSE", request => request.WriteLong(other.Account.Id).WriteAsciiString("havy").WriteString("Cố tình bỏ lượt"));
        Assert.NotEmpty(player.GetRefusal("REPORT_ABUSE", request => request.WriteLong(player.Account.Id).WriteAsciiString("maytrang").WriteString("Tôi")));
        Assert.NotEmpty(player.GetRefusal("FEEDBACK", static request => request.WriteString("  ")));
        Assert.NotEmpty(player.GetRefusal("EVENT.DETAIL", static request => request.WriteInt(99)));
    }
}
