/*
 * Serves a fixed set of events through two commands: EVENT.LIST sends the summaries, and
 * EVENT.DETAIL sends the full text of the one the client picked. An event's id is its position in
 * the array plus one, so both handlers must number the entries alike.
 */
namespace Korval.Practice;

/// <summary>What the portal has going on, for the list in the lobby.</summary>
internal static class Events
{
    /// <summary>
    /// Link is a page name that is appended to the server's web address; an empty one is sent as an
    /// empty string.
    /// </summary>
    private sealed record Event(string Title, string Summary, string Text, string Link = "");

    /// <summary>
    /// Reordering or inserting entries changes the ids that clients send back.
    /// </summary>
    private static readonly Event[] all =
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

    public static void Add(PracticeServer server)
    {
        server.OnPlayer("EVENT.LIST", (session, _) => session.Reply("EVENT.LIST", reply => reply
            .WriteList(all, (row, entry) => row
                .WriteInt(Array.IndexOf(all, entry) + 1).WriteString(entry.Title).WriteString(entry.Summary)
                .WriteString(entry.Link.Length > 0 ? server.Options.WebAddress + entry.Link : ""))));
        server.OnPlayer("EVENT.DETAIL", (session, request) =>
        {
            int id = request.ReadInt();
            // With two events, ids 1 and 2 pass while 0 and 3 are refused; id 2 then reads all[1].
            if (id < 1 || id > all.Length)
            {
                throw new RefusedException("Sự kiện đã kết thúc.");
            }

            Event entry = all[id - 1];
            session.Reply("EVENT.DETAIL", reply => reply.WriteInt(id).WriteString(entry.Title).WriteString(entry.Summary).WriteString(entry.Text));
        });
    }
}
