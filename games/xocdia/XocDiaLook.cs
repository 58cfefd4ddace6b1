/*
 * Builds the node tree of one Xóc Đĩa table around a new controller. The controller's parts make
 * most of the nodes, and this code decides in which list and order TableLook receives them. Input
 * takes the reverse path: clicks on gates and on the practice button go straight to methods of the
 * parts. Bets, side bets and the gate sale are also attached to the finished node itself.
 */
using Korval.CardTable;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>Arranges the parts of the table on the screen.</summary>
internal static class XocDiaLook
{
    public static Node MakeNode()
    {
        // The constructor creates all the parts, so their nodes can be requested at once. Each
        // call makes a new controller, so two tables share no parts.
        XocDiaControler table = new();
        return TableLook.MakeNode(table, new()
        {
            Seats = [.. table.tableSeats.Select(static seat => seat.Layout)],
            Cards =
            [
                new Node("tint", FillParent, new ColourFill(SKColor.Parse("#6B0A0620"))),
                table.history.MakeNode(),
                table.board.MakeNode(gateClicked: table.bets.PlaceChip),
                .. table.scale.MakeNodes(),
                Ui.Surface("bar", OnCanvas(0, 850, 1706, 110), new BottomBarDrawing()),
                table.balance.MakeNode(),
                .. table.sideBets.MakeOfferButtons(),
            ],
            ShadeTop = 960,
            WatchingTextPosition = TextPosition.Centre(853, 912),
            Buttons =
            [
                .. table.bets.MakeButtons(),
                .. table.gateSale.MakeButtons(),
                Ui.Button("prepare", OnCanvas(758, 875, 190, 60), "Xóc thử", ButtonColour.Blue, table.dish.ShakeBriefly)
                    .With(new VisibleInStates { Condition = () => table.CanShakeDishBriefly })
                    .Hidden(),
            ],
            Panels =
            [
                .. table.tableSeats.SelectMany(static seat => seat.MakeBuyerMark()),
                .. table.tableSeats.Skip(1).Select(static seat => seat.MakeMessageBubble()),
                .. table.sideBets.MakePanels(),
                table.dish.MakeNode(),
                table.status.MakeNode(),
                new Node("flying chips", FillParent, table.flyingChips) { AcceptsPointer = false },
                // The results lie above the flying chips, which would otherwise cover them.
                .. table.tableSeats.Select(static seat => seat.MakeResultLabel()),
            ],
            HelpWindow = XocDiaRules.MakeNode(),
        }).With(table.bets, table.sideBets, table.gateSale);
    }

    /// <summary>Draws the bar at the bottom of the screen, with Korval's emblem as a pattern.</summary>
    private sealed record BottomBarDrawing : Drawing
    {
        private static readonly ScreenBar screenBar = new(IsAtBottom: true);

        public override float Margin => screenBar.Margin;

        public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
        {
            // The bar comes first because the emblems are painted over it.
            screenBar.Paint(canvas, width, height, pictures);
            canvas.Save();
            // Keeps the emblems out of the top 3 units of the bar and inside its other edges.
            canvas.ClipRect(new(0, 3, width, height));
            // At a width of 1706, this gives seven centres from 493 to 1573, the third at 853, the
            // middle of the bar. A bar no wider than 493 gets no emblem.
            for (float x = 493; x < width; x += 180)
            {
                canvas.DrawStarEmblem(x, height / 2 + 6, 74, 0.07f);
            }

            // Ends the clip, which would otherwise also cut off whatever is drawn later on this
            // canvas.
            canvas.Restore();
        }
    }
}
