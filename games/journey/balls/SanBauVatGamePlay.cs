using System.Numerics;
using Korval.Reels;

namespace Korval.Games.Journey;

/// <summary>The screen of the hunt: the king throws, the ball rolls, and what it has brought stands at the side.</summary>
internal sealed class SanBauVatGamePlay(BonusRound round) : Component
{
    private const double Comes = 0.35, Rises = 0.5, Flies = 0.4, Pops = 0.22;
    private const int Good = 30;

    public TreasureRing ring = null!;
    public Node king = null!, thrown = null!, plate = null!, total = null!, clock = null!, hint = null!, treasures = null!, rows = null!, gold = null!, treasure = null!;
    public CountUp totalGold = null!;
    public Button drop = null!, openAll = null!;
    public Ring patience = null!, clockRing = null!;
    public Label status = null!, patienceLeft = null!, clockLeft = null!, balls = null!;
    public CountUp won = null!;

    protected override void OnEnable()
    {
        Host.Get<IBanners>().KeepAway(UntilDisabled);
        ring.Hurried = HideHint;
        Node.Veil = 1;
        Node.VeilTo(0, Comes);
        ring.Node.Lift = new(0, -400);
        ring.Node.LiftTo(default, Rises).With(Ease.BackOut);
    }

    /// <summary>The machine is seen again.</summary>
    public Tween Leave() => Node.VeilTo(1, Comes);

    // ---- what the player can do

    public void DisableButton()
    {
        (drop.LooksOff, openAll.Usable) = (true, false); // pressed while a ball rolls, it lets it fall
        patienceLeft.Text = "";
        patience.Stop();
    }

    public void AllowSpin(bool all)
    {
        (drop.Node.Active, clock.Active) = (true, false);
        (drop.Usable, drop.LooksOff, openAll.Usable) = (true, false, all);
        status.Text = "Mời bạn thả bóng tiếp theo";
    }

    /// <summary>Shows how long the balls wait for him.</summary>
    public void ShowPatience(int left, int whole)
    {
        status.Text = $"Hệ thống tự động mở sau: {left} giây";
        patienceLeft.Text = $"{left}";
        patience.Start(left, whole);
        if (left < 5)
        {
            patienceLeft.Node.Zoom = 1.25f;
            patienceLeft.Node.ZoomTo(1, 0.3);
        }
    }

    /// <summary>In the place of the button, while things happen by themselves.</summary>
    public void ShowClock(string text, int left, int whole)
    {
        (drop.Node.Active, clock.Active) = (false, true);
        (status.Text, clockLeft.Text) = (text, $"{left}");
        clockRing.Start(left, whole);
    }

    public void ShowBalls(int left) => balls.Text = $"{left} bóng";

    /// <summary>What a ball can bring, cell by cell.</summary>
    public void HandleJoinGame(IReadOnlyList<long> values) => ring.Show(values);

    // ---- a ball

    /// <summary>The king swings his arm, and the ball flies into the bowl.</summary>
    public void Throw()
    {
        DisableButton();
        ring.Clear();
        (drop.Node.Active, clock.Active, plate.Active) = (true, false, false);
        status.Text = "Bóng đang lăn...";
        PlaySound("raise");
        king.StopTweens();
        (king.Get<Picture>().Name, king.Lift, king.Rotation) = ("journey/king-looks", default, 7);
        king.RotateTo(0, Flies).With(Ease.BackOut);
        Vector2 from = king.ToCanvasPoint(BallsLook.Hand), to = ring.Mouth;
        thrown.Active = true;
        thrown.Animate("flies", 0, 1, Flies, share => thrown.CanvasPosition = Vector2.Lerp(from, to, share) + new Vector2(0, 480 * share * (1 - share)))
            .With(Ease.Linear).Then(() =>
            {
                thrown.Active = false;
                ring.Take();
                hint.Appear();
                hint.ZoomFrom(0.3f, Pops);
            });
    }

    /// <summary>The ball has not been played.</summary>
    public void TakeBack()
    {
        thrown.StopTweens();
        thrown.Active = hint.Active = false;
        ring.Clear();
    }

    public bool Has(long prize) => ring.Has(prize);

    /// <summary>Ends when the ball lies in its cell.</summary>
    public IEnumerator<Wait> ShowResultEffect(long prize)
    {
        yield return Wait.Until(() => !thrown.Active);
        yield return UntilDisabled.Run(ring.Run(prize));
        HideHint();
    }

    private void HideHint() => hint.FadeAway(0.12);

    /// <param name="prize">Of this ball.</param>
    /// <param name="ball">Which one it was, from 0.</param>
    /// <param name="sum">Of all up to now.</param>
    public void ShowPrize(long prize, int ball, long sum)
    {
        Cheer();
        plate.Active = true;
        plate.SetText($"+{prize:N0}");
        Pop(plate);
        PlaySound(prize >= (long)Good * round.Bet ? "win_3" : "win_1");
        for (int i = 0; i < rows.Children.Count; i++)
        {
            BallsLook.Mark(rows.Children[i], i == ball);
        }

        BallsLook.Fill(rows.Children[ball], prize);
        rows.Parent!.Get<ScrollView>().Offset = Math.Max(0, ball - 7) * BallsLook.RowStep;
        won.Show(sum);
    }

    private void Cheer()
    {
        king.Get<Picture>().Name = "journey/king-cheers";
        king.LiftTo(new(0, 14), 0.16).With(Ease.QuadOut, loops: 4, backAndForth: true);
    }

    private static void Pop(Node node) => node.ZoomFrom(0.3f, Pops);

    // ---- the end

    /// <summary>All balls are gone.</summary>
    public void ShowTotal(long sum)
    {
        DisableButton();
        ring.Clear();
        Cheer();
        foreach (Node ball in rows.Children)
        {
            BallsLook.Use(ball);
        }

        if (rows.Children.All(static ball => ball.Get<Label>("prize").Text.Length == 0))
        {
            treasures.FadeAway(Pops); // all were opened at once: nobody tells what each has brought
        }

        (plate.Active, total.Active) = (false, true);
        Pop(treasure);
        totalGold.Show(sum);
        PlaySound("big_win_1");
        if (!round.Trial)
        {
            SendCoins(Middle(treasure), Middle(gold));
        }
    }

    /// <summary>Out of the chest onto his balance, smaller and smaller.</summary>
    private void SendCoins(Vector2 from, Vector2 to)
    {
        const int Count = 7;
        const double Next = 0.04;
        const float Smaller = 36 / 78f;
        for (int i = 0; i < Count; i++)
        {
            Node coin = Ui.Picture("coin", Box.OnDisc(0, 0, 39), $"effects/coin-{i % 4 + 1}");
            (coin.Alpha, coin.TakesHits) = (0, false);
            Node.Add(coin);
            coin.Animate("flies", 0, 1, 0.5, share =>
            {
                (coin.Alpha, coin.Zoom) = (1, 1 + (Smaller - 1) * share);
                coin.CanvasPosition = Vector2.Lerp(from, to, share) + new Vector2(0, 160 * share * (1 - share));
            }).With(Ease.QuadInOut, delay: Pops + i * Next).Then(coin.Destroy);
        }
    }

    private static Vector2 Middle(Node node) => node.ToCanvasPoint(node.Size / 2);
}
