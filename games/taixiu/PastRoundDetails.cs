/*
 * Shows the dice, sum and winning side of one past round in a panel that is built once and
 * refilled for each round. A click on a result takes two requests in turn: the report yields the
 * number of the round, and the match info for that number yields the dice. Show then fills the
 * panel and opens it. If the round is not found or the dice are invalid, the panel is left as it
 * was.
 */
using Korval.MiniGames;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.TaiXiu;

/// <summary>A panel that requests and shows the dice of a past round.</summary>
internal sealed class PastRoundDetails
{
    private readonly Picture[] faces = new Picture[3];
    private readonly Label number, result;
    private readonly LightRays rays;

    /// <summary>
    /// The AssignTo calls fill the fields while the node tree is being built, so Show can rely on
    /// them.
    /// </summary>
    public PastRoundDetails() => Panel = new("detail", "", "Kết quả", Ui.Group("round", InParent(0, 0, 470, 360),
        new Node("light", AroundPointInParent(235, 258, 84), new LightRays(Palette.Gold2).AssignTo(out rays)),
        Ui.Text("session", TextPosition.Centre(235, 84).InParent, "", TextStyles.Secondary.WithSize(21)).AssignTo(out number),
        Ui.Picture("die0", AroundPointInParent(105, 152, 50), "taixiu/die-1").AssignTo(out faces[0]),
        Ui.Picture("die1", AroundPointInParent(235, 152, 50), "taixiu/die-1").AssignTo(out faces[1]),
        Ui.Picture("die2", AroundPointInParent(365, 152, 50), "taixiu/die-1").AssignTo(out faces[2]),
        Ui.Text("result", TextPosition.Centre(235, 274).InParent, "",
            new TextStyle(46, FontWeight.ExtraBold, Palette.GoldText).WithOutline(7, Palette.Red4)).AssignTo(out result)))
    {
        Width = 470,
        Height = 360,
    };

    public GamePanel Panel { get; }

    /// <summary>Finds the round of a result that the player has clicked, and shows its dice.</summary>
    /// <param name="winningSides">The latest results, newest last.</param>
    /// <param name="pressed">The button that is locked until the server has replied.</param>
    public void RequestResult(Component game, IReadOnlyList<int> winningSides, int index, Button pressed) =>
        game.SendAndWait(new("TAIXIU.REPORT"), report =>
        {
            // The report can be one round ahead of or behind the results, so FindResult aligns the
            // two lists by their winning sides instead of trusting the index alone.
            if (PastRound.FindResult(PastRound.ReadAll(report), winningSides, index) is { } round)
            {
                // Passes the same button on, so that it is locked during the second request too.
                MathInfoTX(game, round.Number, pressed);
            }
        }, pressedControl: pressed);

    /// <summary>Requests the dice of a round and shows them.</summary>
    private void MathInfoTX(Component game, int roundNumber, Button pressed)
    {
        OutgoingRequest request = new OutgoingRequest("TAIXIU.MATCH_INFO").WriteInt(roundNumber);
        game.SendAndWait(request, reply =>
        {
            // The reads must keep this order: three dice, then the winning side.
            int[] dice = [reply.ReadByte(), reply.ReadByte(), reply.ReadByte()];
            // Any value other than TaiSide counts as Xỉu.
            int winningSide = reply.ReadByte() == TaiXiuRound.TaiSide ? TaiXiuRound.TaiSide : TaiXiuRound.XiuSide;
            // The values become part of picture names, so only 1 to 6 may pass.
            if (dice.All(static die => die is >= 1 and <= 6))
            {
                Show(roundNumber, dice, winningSide);
            }
        }, pressedControl: pressed);
    }

    private void Show(int roundNumber, int[] dice, int winningSide)
    {
        number.Text = $"Phiên #{roundNumber}";
        for (int i = 0; i < dice.Length; i++)
        {
            faces[i].Name = $"taixiu/die-{dice[i]}";
        }

        // The side is the server's, while the sum is added up here: 4, 5 and 6 with TaiSide give
        // "TÀI 15".
        result.Text = $"{(winningSide == TaiXiuRound.TaiSide ? "TÀI" : "XỈU")} {dice.Sum()}";
        rays.SetColour(winningSide == TaiXiuRound.TaiSide ? SKColor.Parse("#FF9A7A") : SKColor.Parse("#8FB0FF"));
        Panel.Open();
    }
}
