using Korval.MiniGames;
using Korval.Reels;

namespace Korval.Games.RedBlack;

/// <summary>
/// The player opens one egg after the other. Fire pays and lets him go on, smoke ends the game. Who does not choose in
/// time has all his eggs opened for him.
/// </summary>
internal sealed class BlackRedMiniGame(BonusRound round) : Component
{
    private const int Patience = 15, MostRefusals = 2;
    private const float Dark = 0.62f;
    private const double Darkens = 0.12, Shakes = 0.4, Breaks = 0.5, Seen = 1, IsWhole = 1.5, GoesOn = 2.5, TotalComes = 2, TotalStays = 5, Pops = 0.22, Flies = 0.25;

    // Its parts, filled in by the look.
    public Node eggs = null!, niches = null!, open = null!, rays = null!, sum = null!, first = null!, won = null!, total = null!, light = null!, plate = null!, curtain = null!, next = null!;
    public Picture broken = null!;
    public Label seconds = null!, itself = null!;
    public CountUp wonGold = null!, totalGold = null!;
    public Marks marks = null!;

    private Routine countdown = null!;
    private bool isFirst = true, opensItself, hurried;
    private int choice, refusals;

    /// <summary>How long he has had the game before him, and how long he had when the latest answer came.</summary>
    private double watched, answered;

    protected override void OnEnable()
    {
        Host.Get<IBanners>().KeepAway(UntilDisabled);
        countdown = UntilDisabled.Run(AutoCountdown());
        UntilDisabled.Every(3, Wobble);
    }

    private IEnumerator<Wait> AutoCountdown()
    {
        for (int left = Patience; left > 0; left--)
        {
            seconds.Text = $"{left}";
            itself.Text = $"Hệ thống sẽ tự động mở sau {left} giây";
            yield return this.SecondsOf(1);
        }

        opensItself = true;
    }

    protected override void OnUpdate(double seconds)
    {
        if (!Host.Panes.IsSeen(Node))
        {
            return; // it waits for him
        }

        watched += seconds;
        if (opensItself)
        {
            Choose((choice + 1 + Host.Random.Next(eggs.Children.Count - 1)) % eggs.Children.Count);
        }
    }

    private void Wobble()
    {
        if (!curtain.Active)
        {
            Rock(Host.Random.Next(eggs.Children.Count), 7, 0, 0.6);
        }
    }

    /// <summary>Something in an egg moves, by so many degrees at first and in the end.</summary>
    private void Rock(int egg, float first, float last, double seconds)
    {
        const int TimesASecond = 5;
        Node node = eggs.Children[egg].Find("egg")!;
        node.Animate("rock", 0, 1, seconds, t => node.Rotation = (first + (last - first) * t) * MathF.Sin(t * (float)seconds * TimesASecond * MathF.Tau)).With(Ease.Linear);
    }

    // ---- what the player does

    public void Choose(int egg)
    {
        if (!curtain.Active)
        {
            countdown.Stop(); // he has chosen in time, however late the answer comes
            (curtain.Active, next.Active) = (true, false);
            choice = egg;
            UntilDisabled.Run(Open(egg));
        }
    }

    public void Button_ShowUp()
    {
        if (curtain.Active)
        {
            return;
        }

        curtain.Active = true;
        countdown.Stop();
        this.Ask(
            new OutgoingRequest("REDBLACK.SHOWUP").WriteInt(round.Times).WriteInt(round.Bet).WriteBool(round.Trial),
            answer =>
            {
                round.Won = answer.ReadInt();
                UntilDisabled.Run(ShowTotal());
            },
            refused: Refused);
    }

    // He has been told why, and can try another egg. Who is refused again is let go: he has no other way out.
    private void Refused()
    {
        if (++refusals >= MostRefusals)
        {
            Close();
            return;
        }

        ShowNiches();
        (curtain.Active, next.Active) = (false, !isFirst);
        if (isFirst || opensItself)
        {
            opensItself = false;
            countdown = UntilDisabled.Run(AutoCountdown());
        }
    }

    /// <summary>A press ends a show that he has seen long enough.</summary>
    public void Hurry() => hurried |= watched >= answered + Seen;

    private Wait At(double time) => Wait.Until(() => hurried || watched >= answered + time);

    // ---- what comes of it

    private IEnumerator<Wait> Open(int egg)
    {
        foreach (Node niche in niches.Children)
        {
            niche.FadeTo(niche.Index == egg ? 0 : Dark, Darkens);
        }

        using Routine untold = this.HoldGold();
        RedBlackResult? result = null;
        yield return this.Ask(
            new OutgoingRequest("REDBLACK.START").WriteInt(round.Bet).WriteString(RedBlackGame.Key).WriteInt(round.Times).WriteBool(round.Trial).WriteBool(isFirst),
            answer => result = RedBlackResult.Read(answer));
        if (result == null)
        {
            Refused();
            yield break;
        }

        (answered, hurried, isFirst, refusals) = (watched, false, false, 0);
        round.Won += result.GoldBonus;
        Rock(egg, 4, 15, Shakes);
        yield return At(Breaks);
        Break(egg, result);
        untold.Stop();
        if (result.IsBlack)
        {
            yield return At(TotalComes);
            yield return UntilDisabled.Run(ShowTotal());
            yield break;
        }

        yield return At(IsWhole);
        MakeWhole(egg);
        yield return At(GoesOn);
        (curtain.Active, next.Active) = (false, true);
    }

    private void Break(int egg, RedBlackResult result)
    {
        marks.Add(result);
        PlaySound(result.IsBlack ? "missed" : $"win_line_{Math.Min(marks.Count, 5)}");
        (first.Active, marks.Node.Active, eggs.Children[egg].Active, open.Active) = (false, true, false, true);
        open.FadeTo(1, 0);
        open.Box = RedBlackLook.Place(egg);
        broken.Name = RedBlackLook.Picture(egg, result.IsBlack ? "black" : "red");
        rays.Active = !result.IsBlack;
        open.ZoomFrom(0.9f, Pops);

        Label text = sum.Get<Label>();
        (text.Text, text.Style) = result.IsBlack ? ("Hết", RedBlackLook.Over) : ($"+{result.GoldBonus:N0}", RedBlackLook.Paid);
        (sum.Active, sum.Zoom) = (true, 0.5f);
        sum.CanvasPosition = open.ToCanvasPoint(new(open.Width / 2, RedBlackLook.SumAt));
        sum.ZoomTo(1, Pops).With(Ease.BackOut);
    }

    private void MakeWhole(int egg)
    {
        open.FadeAway(Pops);
        eggs.Children[egg].Active = true;
        eggs.Children[egg].ZoomFrom(0.8f, Pops);
        ShowNiches();
        sum.ZoomTo(0.8f, Flies);
        sum.MoveOnCanvasTo(won.CanvasPosition, Flies).With(Ease.QuadIn).Then(() =>
        {
            sum.Active = false;
            PlaySound("bet");
            wonGold.Show(round.Won);
        });
    }

    private void ShowNiches()
    {
        foreach (Node niche in niches.Children)
        {
            niche.FadeTo(0, Darkens);
        }
    }

    private IEnumerator<Wait> ShowTotal()
    {
        yield return Wait.Until(() => Host.Panes.IsSeen(Node));
        (answered, hurried) = (watched, false);
        PlaySound(round.Won > 0 ? "win_2" : "");
        (first.Active, total.Active) = (false, true);
        marks.MakeRoom();
        light.VeilTo(0.33f, 1).With(Ease.QuadInOut, loops: -1, backAndForth: true);
        plate.ZoomFrom(0.3f, Pops);
        totalGold.Show(round.Won);
        yield return At(TotalStays);
        Close();
    }

    private void Close() => Node.Get<Popup>().Close();
}
