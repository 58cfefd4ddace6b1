namespace Korval.Games.XocDia;

/// <summary>The Gold that each player has won or lost, across their avatars.</summary>
internal sealed class ResultLabels
{
    private readonly Label[] labels = new Label[TableSeat.All.Length]; // indexed by seat

    // The labels are not part of the seats, because the bowl and the flying chips would cover them there.
    public Node MakeNode(TableSeat seat) =>
        Ui.Text("earned" + seat.Index, TextPosition.Centre(seat.X, seat.Y + 10, 112), "", TextStyles.Money)
            .Hidden()
            .AssignTo(out labels[seat.Index]);

    public void Show(int seat, long gold, TextStyle style)
    {
        const double PulseSeconds = 0.5;
        Label label = labels[seat];
        label.Style = style;
        label.Text = $"{gold:+#,0;-#,0}";
        label.Node.Active = true;
        label.Node.ZoomTo(1.2f, PulseSeconds).With(loops: -1, backAndForth: true);
    }

    public void Hide(int seat)
    {
        Node label = labels[seat].Node;
        label.StopTweens("zoom");
        label.Zoom = 1;
        label.Active = false;
    }

    public void HideAll()
    {
        for (int seat = 0; seat < labels.Length; seat++)
        {
            Hide(seat);
        }
    }
}
