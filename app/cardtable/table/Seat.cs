using System.Numerics;

namespace Korval.CardTable;

/// <summary>What is seen of a place at the table. It knows no rules and no server: it shows what it is told.</summary>
public sealed class Seat : Component
{
    private const double RaysSeconds = 3.5, PulseRemainingSeconds = 5;

    // Its parts, filled in by the look.
    internal Node plate = null!, rays = null!, glow = null!, shadow = null!, owner = null!;
    internal Picture avatarPicture = null!, frame = null!, emoticon = null!;
    internal Label name = null!, amount = null!, change = null!;
    internal CountUp money = null!;
    internal ProgressRing ring = null!;
    internal ParticleEffect confetti = null!;
    internal Button avatar = null!;
    internal ChatBubble bubble = null!;

    private Vector2 plateBasePosition, goldChangeBasePosition;
    private Routine? avatarRoutine;
    private double balanceUpdateTime, goldUpdateTime;
    private long gold;
    private bool isOwn, isGlowing, isWinner;

    public required SeatLayout Layout { get; init; }

    /// <summary>Who sits here, if anybody does.</summary>
    public SeatPlayer? Player { get; private set; }

    public required TextTag StatusTag { get; init; }

    /// <summary>The middle of the avatar on the canvas, from the lower left corner upwards: coins fly from and to it.</summary>
    public Vector2 Centre => new(Layout.X, Host.CanvasHeight - Layout.Y);

    public Action? Pressed { set => avatar.Clicked = value; }

    protected override void OnCreated() => (plateBasePosition, goldChangeBasePosition) = (plate.Position, change.Node.Position);

    // ---- who sits here

    public void Show(SeatPlayer player, bool isOwn)
    {
        Node.Active = true;
        bool isNew = (Player?.userId, Player?.userName) != (player.userId, player.userName);
        (Player, this.isOwn) = (player, isOwn);
        plate.Active = true;
        (name.UsesMarkup, name.Text) = (false, AppUtil.TruncateText(player.userName, 10));
        if (isNew)
        {
            (gold, goldUpdateTime, balanceUpdateTime) = (player.chips, Host.Now, 0);
            money.Show(Gold, immediately: true);
        }

        frame.Node.Active = true;
        frame.Name = isOwn ? "avatars/frame-own" : "avatars/frame-seat";
        if (isNew)
        {
            avatarRoutine?.Stop();
            avatarRoutine = Host.Get<AppUtil>().LoadAvatar(this, avatarPicture, AppUtil.AvatarImageName(player.userId), isOwn);
        }
    }

    /// <param name="isFree">Somebody can still sit down here.</param>
    public void Clear(bool isFree = true)
    {
        Node.Active = isFree;
        (Player, isOwn, gold) = (null, false, 0);
        avatarRoutine?.Stop();
        StopTurn();
        plate.Active = emoticon.Node.Active = false;
        HideResult();
        bubble.Node.Active = frame.Node.Active = IsOwner = false;
        avatarPicture.OverrideName = null;
    }

    public bool IsOwner { set => owner.Active = value; }

    /// <summary>He has put in all that he had.</summary>
    public bool IsAllIn
    {
        get;
        set
        {
            field = value;
            UpdatePlate();
        }
    }

    private void UpdatePlate()
    {
        plate.Get<DrawingView>().Drawing = isGlowing || isWinner ? SeatLook.PlateOnTurn : IsAllIn ? SeatLook.PlateAllIn : SeatLook.Plate;
        amount.Style = IsAllIn ? SeatLook.NoMoneyStyle : TextStyles.SeatMoney;
    }

    /// <summary>On his plate, or there when the coins have landed. What the player wins in a window beside the table he learns there.</summary>
    public long Gold => isOwn ? gold - Host.Get<MoneyManager>().GetPendingGold(goldUpdateTime) : gold;

    /// <summary>His Gold has changed. It can be told just before the result that explains it.</summary>
    /// <param name="receivedTime">When it was told: since then there may be more.</param>
    public void UpdateGold(long gold, double receivedTime)
    {
        (this.gold, goldUpdateTime) = (gold, receivedTime);
        balanceUpdateTime = Math.Max(balanceUpdateTime, Host.Now + MoneyManager.ResultDelaySeconds);
    }

    /// <summary>Coins are on their way: until they land the plate keeps its amount, whether the new one is known or not.</summary>
    public void DelayBalance(double seconds) => balanceUpdateTime = Host.Now + seconds;

    // ---- the turn

    /// <summary>The time that he has left runs round his avatar; the glow is for one who is on turn alone.</summary>
    public void StartTurn(double seconds, double elapsedSeconds, bool isGlowing = true)
    {
        (HasClock, this.isGlowing) = (true, isGlowing);
        ring.Start(seconds - elapsedSeconds, seconds);
        ring.Node.FadeTo(1, 0.12);
        glow.FadeTo(isGlowing ? 1 : 0, 0.2);
        glow.Scale = new(1.5f); // it closes in on him: so the eye finds who is next
        glow.ScaleTo(1, 0.35).With(Ease.CubicOut);
        UpdatePlate();
        plate.MoveTo(plateBasePosition - new Vector2(0, Layout.PlateOffsetDownOnTurn), 0.16).With(Ease.CubicOut);
    }

    /// <summary>A clock runs round him.</summary>
    public bool HasClock { get; private set; }

    public void PauseTurn() => ring.Freeze();

    public void StopTurn()
    {
        HasClock = isGlowing = false;
        glow.FadeTo(0, 0.2);
        UpdatePlate();
        HideRing();
    }

    private void HideRing()
    {
        ring.Stop();
        ring.Node.FadeTo(0, 0.12);
        plate.MoveTo(plateBasePosition, 0.16).With(Ease.CubicOut);
    }

    protected override void OnUpdate(double seconds)
    {
        if (money.Amount != Gold && Host.Now >= balanceUpdateTime)
        {
            money.Show(Gold);
        }

        // Time runs out: it beats once a second.
        float left = (float)ring.RemainingSeconds;
        if (left > 0 && left < Layout.RingHideRemainingSeconds)
        {
            HideRing();
        }

        ring.Node.Scale = new(left is > 0 and < (float)PulseRemainingSeconds ? 1 + 0.08f * MathF.Pow(left % 1, 4) : 1);
    }

    // ---- results

    /// <summary>What he has won or lost rises to its place over his avatar.</summary>
    /// <param name="isPulsing">It grows and shrinks as long as it is there.</param>
    /// <param name="riseSeconds">For so many seconds.</param>
    public void ShowGoldChange(long gold, bool isPulsing = false, double riseSeconds = 0.5)
    {
        change.Style = SeatLook.GoldChangeStyle(Layout, gold);
        change.Text = $"{gold:+#,0;-#,0}";
        Node sum = change.Node;
        sum.Active = true;
        sum.Alpha = 0;
        sum.Position = goldChangeBasePosition - new Vector2(0, 100);
        sum.FadeTo(1, 0.25);
        sum.MoveTo(goldChangeBasePosition, riseSeconds).With(Ease.CubicOut);
        sum.StopTweens("scale");
        sum.Scale = new(1);
        if (isPulsing)
        {
            sum.ScaleTo(1.2f, 1).With(Ease.QuadInOut, loops: -1, backAndForth: true);
        }
    }

    public void HideGoldChange() => change.Node.FadeFromTable();

    /// <summary>Light and confetti round the winner.</summary>
    public void Celebrate()
    {
        isWinner = true;
        UpdatePlate();
        (rays.Active, rays.Alpha, rays.Scale) = (true, 0.9f, new(0.4f));
        rays.ScaleTo(1, 0.4).With(Ease.BackOut);
        rays.RotateBy(-90, RaysSeconds).With(Ease.Linear);
        rays.FadeOut(0.6).With(Ease.QuadIn, delay: RaysSeconds - 0.6);
        confetti.Burst(14);
    }

    /// <summary>He only looks on at a great moment.</summary>
    public bool IsShaded
    {
        set
        {
            shadow.FadeTo(value ? 1 : 0, 0.25);
            foreach (Node? badge in (Node?[])[StatusTag.Node, owner, Node.Find("mark")]) // some games add that one
            {
                badge?.TransparencyTo(value ? 0.55f : 0, 0.25);
            }
        }
    }

    /// <summary>Nothing of the match is to be seen any more.</summary>
    public void HideResult()
    {
        balanceUpdateTime = 0;
        isWinner = false;
        IsAllIn = false; // shows the plate as it is now
        HideGoldChange();
        rays.FadeFromTable();
        StatusTag.Hide();
    }

    // ---- talk

    public void ShowChatMessage(string text) => bubble.ShowMessage(text);

    /// <summary>Shows a picture of his mood on his avatar; a newer one starts again.</summary>
    public void ShowEmoticon(string picture)
    {
        emoticon.Name = picture;
        Node mood = emoticon.Node;
        mood.Active = true;
        mood.Alpha = 1;
        mood.Scale = new(0.4f);
        mood.ScaleTo(1.2f, 0.7).With(Ease.BounceOut);
        mood.Animate("stay", 0, 1, 4, static _ => { }).Then(() => mood.Active = false);
    }
}
