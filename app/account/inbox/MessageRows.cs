namespace Korval.AccountUi.Inbox;

/// <summary>The rows of a list of messages. When the list is loaded again, the row that the player is reading stays where it is.</summary>
internal sealed class MessageRows<T>(RowList<T> rows, ScrollView scroll)
{
    /// <summary>Whether the list has been loaded. Also true if it is empty.</summary>
    public bool IsLoaded { get; private set; }

    /// <summary>Creates the scrolling list. <paramref name="makeRow"/> creates a row without data.</summary>
    public static Node MakeNode(string name, float height, Func<Node> makeRow, out MessageRows<T> messageRows)
    {
        Node emptyMessage = Ui.EmptyListMessage(1024, 664, "Chưa có tin nhắn nào.", "menu/inbox");
        Node node = Ui.Rows(name, Box.OnCanvas(481, 170, 1024, height), 12, makeRow, out RowList<T> rows, emptyMessage);
        messageRows = new(rows, node.Get<ScrollView>());
        return node;
    }

    public void Clear()
    {
        rows.Clear();
        IsLoaded = false;
    }

    public void Show(List<T> messages, Func<T, object> getKey, Action<Node, T, int> fillRow)
    {
        IsLoaded = true;
        Node? firstVisibleRow = scroll.Offset > 0
            ? rows.Node.Children.FirstOrDefault(row => row.Box.Y + row.Height > scroll.Offset)
            : null;
        float offsetInRow = firstVisibleRow == null ? 0 : scroll.Offset - firstVisibleRow.Box.Y;
        rows.Show(messages, (message, _) => getKey(message), fillRow);
        rows.Node.ArrangeChildrenNow();
        scroll.Offset = firstVisibleRow is { Destroyed: false } ? firstVisibleRow.Box.Y + offsetInRow : 0;
    }
}
