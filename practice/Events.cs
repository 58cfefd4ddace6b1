namespace Korval.Practice;

/// <summary>What the portal has going on, for the list in the lobby.</summary>
internal static class Events
{
    private sealed record Event(string Title, string Summary, string Text, string Link = "");

    private static readonly Event[] all =
    [
        new("Đua top Tiến Lên", "Mười người thắng nhiều ván nhất tuần chia nhau 57 triệu Gold", """
            Từ thứ Hai đến hết Chủ nhật, mỗi ván Tiến Lên bạn về nhất được tính một điểm. Điểm của bàn cược từ 10,000 Gold trở lên được nhân đôi.

            Hạng nhất: 20,000,000 Gold
            Hạng nhì: 10,000,000 Gold
            Hạng ba: 5,000,000 Gold
            Hạng 4 đến 10: 2,000,000 Gold mỗi người

            Gold được cộng thẳng vào tài khoản vào sáng thứ Hai. Chúc bạn nhiều may mắn!
            """, "tournament"),
        new("Giờ vàng nổ hũ", "Từ 20:00 đến 22:00 mỗi tối, hũ Ngọc rồng tăng gấp đôi", """
            Mỗi tối từ 20:00 đến 22:00, phần tiền cược góp vào hũ Ngọc rồng được tính gấp đôi, nên hũ lớn nhanh hơn thường lệ.

            Hũ nổ ở mức cược nào thì người quay ở mức cược đó nhận trọn hũ. Tên người trúng được thông báo tới toàn sảnh.
            """),
        new("Quà đăng nhập bảy ngày", "Vào chơi đủ bảy ngày để nhận 200,000 Gold", """
            Mỗi ngày bạn vào chơi là một lần điểm danh. Điểm danh đủ bảy ngày liên tiếp, bạn nhận 200,000 Gold.

            Lỡ một ngày thì đếm lại từ đầu, quà của những ngày trước vẫn là của bạn.
            """),
        new("Đêm hội hoa đăng", "Thả đèn trên sông, nhận lượt quay miễn phí", """
            Trong ba đêm hội, mỗi người chơi được thả một ngọn đèn mỗi đêm. Đèn trôi càng xa, bạn càng nhận được nhiều lượt quay may mắn.

            Cứ mười ngọn đèn của bạn bè cùng về bến, cả nhóm có thêm một lượt.
            """),
        new("Giải Mậu Binh mở rộng", "Đăng ký trước thứ Sáu, để giữ chỗ vòng loại", """
            Vòng loại diễn ra tối thứ Bảy, chung kết tối Chủ nhật. Mỗi bàn bốn người chơi tám ván, hai người nhiều điểm nhất đi tiếp.

            Phí tham dự: 50,000 Gold, được trả lại nếu bạn chơi hết vòng loại.
            """),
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
            if (id < 1 || id > all.Length)
            {
                throw new RefusedException("Sự kiện đã kết thúc.");
            }

            Event entry = all[id - 1];
            session.Reply("EVENT.DETAIL", reply => reply.WriteInt(id).WriteString(entry.Title).WriteString(entry.Summary).WriteString(entry.Text));
        });
    }
}
