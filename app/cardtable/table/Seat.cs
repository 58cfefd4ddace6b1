using System.Numerics;

namespace Korval.CardTable;

/// <summary>What is seen of a place at the table. It knows no rules and no server: it shows what it is told.</summary>
public sealed class Seat : Component
{
    private const double RaysTurn = 3.5, LastSeconds = 5;

    // Its parts, filled in by the look.
    internal Node plate = null!, rays = null!, glow = null!, shadow = null!, owner = null!;
    internal Picture face = null!, frame = null!, emoticon = null!;
    internal Label name = null!, amount = null!, change = null!;
    internal CountUp money = null!;
    internal Ring ring = null!;
    internal Sparks confetti = null!;
    internal Button avatar = null!;
    internal ChatBubble bubble = null!;

    private Vector2 plateHome, changeHome;
    private Routine? loading;
    private double coinsLand, told;
    private long gold;
    private bool isOwn, glows, wins;

    public required SeatPlace Place { get; init; }

    /// <summary>Who sits here, if anybody does.</summary>
    public SeatPlayer? Player { get; private set; }

    public required Tag Word { get; init; }

    /// <summary>The middle of the avatar on the canvas, from the lower left corner upwards: coins fly from and to it.</summary>
    public Vector2 Middle => new(Place.X, Host.CanvasHeight - Place.Y);

    public Action? Pressed { set => avatar.Clicked = value; }

    protected override void OnCreated() => (plateHome, changeHome) = (plate.Position, change.Node.Position);

    // ---- who sits here

    public void Show(SeatPlayer player, bool isOwn)
    {
        Node.Active = true;
        bool isNew = (Player?.userId, Player?.userName) != (player.userId, player.userName);
        (Player, this.isOwn) = (player, isOwn);
        plate.Active = true;
        (name.Tags, name.Text) = (false, AppUtil.TruncateText(player.userName, 10));
        if (isNew)
        {
            (gold, told, coinsLand) = (player.chips, Host.Now, 0);
            money.Show(Gold, atOnce: true);
        }

        frame.Node.Active = true;
        frame.Name = isOwn ? "avatars/frame-own" : "avatars/frame-seat";
        if (isNew)
        {
            loading?.Stop();
            loading = Host.Get<AppUtil>().LoadAvatar(this, face, AppUtil.AvatarImageName(player.userId), isOwn);
        }
    }

    /// <param name="isFree">Somebody can still sit down here.</param>
    public void Clear(bool isFree = true)
    {
        Node.Active = isFree;
        (Player, isOwn, gold) = (null, false, 0);
        loading?.Stop();
        StopTurn();
        plate.Active = emoticon.Node.Active = false;
        HideResult();
        bubble.Node.Active = frame.Node.Active = IsOwner = false;
        face.Override = null;
    }

    public bool IsOwner { set => owner.Active = value; }

    /// <summary>He has put in all that he had.</summary>
    public bool AllIn
    {
        get;
        set
        {
            field = value;
            ShowPlate();
        }
    }

    private void ShowPlate()
    {
        plate.Get<Skin>().Drawing = glows || wins ? SeatLook.PlateOnTurn : AllIn ? SeatLook.PlateAllIn : SeatLook.Plate;
        amount.Style = AllIn ? SeatLook.NoMoney : Texts.SeatMoney;
    }

    /// <summary>On his plate, or there when the coins have landed. What the player wins in a window beside the table he learns there.</summary>
    public long Gold => isOwn ? gold - Host.Get<MoneyManager>().Untold(told) : gold;

    /// <summary>His Gold has changed. It can be told just before the result that explains it.</summary>
    /// <param name="at">When it was told: since then there may be more.</param>
    public void ShowMoney(long gold, double at)
    {
        (this.gold, told) = (gold, at);
        coinsLand = Math.Max(coinsLand, Host.Now + MoneyManager.Behind);
    }

    /// <summary>Coins are on their way: until they land the plate keeps its amount, whether the new one is known or not.</summary>
    public void AwaitCoins(double seconds) => coinsLand = Host.Now + seconds;

    // ---- the turn

    /// <summary>The time that he has left runs round his avatar; the glow is for one who is on turn alone.</summary>
    public void StartTurn(double seconds, double elapsed, bool glows = true)
    {
        (HasClock, this.glows) = (true, glows);
        ring.Start(seconds - elapsed, seconds);
        ring.Node.FadeTo(1, 0.12);
        glow.FadeTo(glows ? 1 : 0, 0.2);
        glow.Scale = new(1.5f); // it closes in on him: so the eye finds who is next
        glow.ScaleTo(1, 0.35).With(Ease.CubicOut);
        ShowPlate();
        plate.MoveTo(plateHome - new Vector2(0, Place.RingRoom), 0.16).With(Ease.CubicOut);
    }

    /// <summary>A clock runs round him.</summary>
    public bool HasClock { get; private set; }

    public void HoldTurn() => ring.Hold();

    public void StopTurn()
    {
        HasClock = glows = false;
        glow.FadeTo(0, 0.2);
        ShowPlate();
        HideRing();
    }

    private void HideRing()
    {
        ring.Stop();
        ring.Node.FadeTo(0, 0.12);
        plate.MoveTo(plateHome, 0.16).With(Ease.CubicOut);
    }

    protected override void OnUpdate(double seconds)
    {
        if (money.Amount != Gold && Host.Now >= coinsLand)
        {
            money.Show(Gold);
        }

        // Time runs out: it beats once a second.
        float left = (float)ring.Left;
        if (left > 0 && left < Place.RingEnds)
        {
            HideRing();
        }

        ring.Node.Scale = new(left is > 0 and < (float)LastSeconds ? 1 + 0.08f * MathF.Pow(left % 1, 4) : 1);
    }

    // ---- results

    /// <summary>What he has won or lost rises to its place over his avatar.</summary>
    /// <param name="beats">It grows and shrinks as long as it is there.</param>
    /// <param name="rises">For so many seconds.</param>
    public void ShowChange(long gold, bool beats = false, double rises = 0.5)
    {
        change.Style = SeatLook.Change(Place, gold);
        change.Text = $"{gold:+#,0;-#,0}";
        Node sum = change.Node;
        sum.Active = true;
        sum.Alpha = 0;
        sum.Position = changeHome - new Vector2(0, 100);
        sum.FadeTo(1, 0.25);
        sum.MoveTo(changeHome, rises).With(Ease.CubicOut);
        sum.StopTweens("scale");
        sum.Scale = new(1);
        if (beats)
        {
            sum.ScaleTo(1.2f, 1).With(Ease.QuadInOut, loops: -1, backAndForth: true);
        }
    }

    public void HideChange() => change.Node.FadeFromTable();

    /// <summary>Light and confetti round the winner.</summary>
    public void Celebrate()
    {
        wins = true;
        ShowPlate();
        (rays.Active, rays.Alpha, rays.Scale) = (true, 0.9f, new(0.4f));
        rays.ScaleTo(1, 0.4).With(Ease.BackOut);
        rays.RotateBy(-90, RaysTurn).With(Ease.Linear);
        rays.FadeAway(0.6).With(Ease.QuadIn, delay: RaysTurn - 0.6);
        confetti.Burst(14);
    }

    /// <summary>He only looks on at a great moment.</summary>
    public bool InShadow
    {
        set
        {
            shadow.FadeTo(value ? 1 : 0, 0.25);
            foreach (Node? badge in (Node?[])[Word.Node, owner, Node.Find("mark")]) // some games add that one
            {
                badge?.VeilTo(value ? 0.55f : 0, 0.25);
            }
        }
    }

    /// <summary>Nothing of the match is to be seen any more.</summary>
    public void HideResult()
    {
        coinsLand = 0;
        wins = false;
        AllIn = false; // shows the plate as it is now
        HideChange();
        rays.FadeFromTable();
        Word.Hide();
    }

    // ---- talk

    public void Say(string text) => bubble.Say(text);

    /// <summary>Shows a picture of his mood on his avatar; a newer one starts again.</summary>
    public void Emote(string picture)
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
