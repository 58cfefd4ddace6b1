/*
 * Answers two requests of logged-in players about a fixed list of events: one lists them briefly,
 * the other sends the full text of one. An event's id is its position in the array plus one, so
 * reordering the array changes the ids that clients send back.
 */
namespace Korval.Practice;

/// <summary>The events that the lobby lists, such as free spins on the lucky wheel.</summary>
internal static class PortalEvents
{
    private sealed record PortalEvent(string Title, string Summary, string Text, string Link = "");

    private static readonly PortalEvent[] events =
    [
        new("Vòng quay may mắn", "Ba lượt quay miễn phí mỗi ngày", """
            Mỗi ngày bạn có ba lượt quay miễn phí, dùng được đến hết ngày. Giải lớn nhất là hũ của vòng quay.

            Hết lượt miễn phí, bạn có thể mua thêm bằng Gold. Lượt đã mua được giữ lại cho đến khi bạn dùng.
            """),
        new("Nổ hũ mỗi ngày", "Hũ của mọi game tăng từng giây", """
            Một phần tiền cược của cả sảnh được góp vào hũ. Nổ hũ ở mức cược nào, bạn nhận trọn hũ của mức cược đó.

            Tên người trúng được thông báo tới toàn sảnh. Bấm nút bên dưới để xem các hũ đang lớn nhất.
            """, "jackpots"),
    ];

    public static void RegisterCommands(PracticeServer server)
    {
        // IndexOf compares records by value, so two entries with equal contents would get the same
        // id. A link is stored without the web address, which is put in front here; an empty link
        // stays empty.
        server.OnPlayerCommand("EVENT.LIST", (session, _) => session.Reply("EVENT.LIST", reply => reply
            .WriteList(events, (row, portalEvent) => row
                .WriteInt(Array.IndexOf(events, portalEvent) + 1).WriteString(portalEvent.Title).WriteString(portalEvent.Summary)
                .WriteString(portalEvent.Link.Length > 0 ? server.Options.WebAddress + portalEvent.Link : ""))));
        server.OnPlayerCommand("EVENT.DETAIL", (session, request) =>
        {
            int id = request.ReadInt();
            // With two events, id 1 reads events[0] and id 2 reads events[1]; 0, negative ids and
            // 3 are refused.
            if (id < 1 || id > events.Length)
            {
                throw new RefusedException("Sự kiện đã kết thúc.");
            }

            PortalEvent portalEvent = events[id - 1];
            session.Reply("EVENT.DETAIL", reply => reply
                .WriteInt(id).WriteString(portalEvent.Title).WriteString(portalEvent.Summary).WriteString(portalEvent.Text));
        });
    }
}
