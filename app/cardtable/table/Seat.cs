using System.Numerics;

namespace Korval.CardTable;

/// <summary>What is seen of a place at the table. It knows no rules and no server: it shows what it is told.</summary>
public sealed class Seat : Component
{
    private const double RaysTurn = 3.5, LastSeconds = 5;
    private CountUp money = null!;
    private Ring ring = null!;
    private Node plate = null!, change = null!, emoticon = null!;
    private Vector2 plateHome, changeHome;
    private Routine? loading;
    private double coinsLand;
    private bool glows, wins;

    public required SeatPlace Place { get; init; }

    /// <summary>Who sits here, if anybody does.</summary>
    public SeatPlayer? Player { get; private set; }

    public Tag Word { get; private set; } = null!;

    /// <summary>The middle of the avatar on the canvas, from the lower left corner upwards: coins fly from and to it.</summary>
    public Vector2 Middle => new(Place.X, Host.CanvasHeight - Place.Y);

    public Action? Pressed { set => Node.Get<Button>("avatar").Clicked = value; }

    protected override void OnCreated()
    {
        (plate, change, emoticon) = (Node.Find("plate")!, Node.Find("change")!, Node.Find("emoticon")!);
        (money, ring, Word) = (plate.Get<CountUp>("amount"), Node.Get<Ring>("ring"), Node.Get<Tag>("word"));
        (plateHome, changeHome) = (plate.Position, change.Position);
    }

    // ---- who sits here

    public void Show(SeatPlayer player, bool isOwn)
    {
        Node.Active = true;
        bool isNew = (Player?.userId, Player?.userName) != (player.userId, player.userName);
        Player = player;
        plate.Active = true;
        Label name = plate.Get<Label>("name");
        (name.Tags, name.Text) = (false, AppUtil.TruncateText(player.userName, 10));
        if (isNew)
        {
            (Gold, coinsLand) = (player.chips, 0);
            money.Show(Gold, atOnce: true);
        }

        Node.Find("frame")!.Active = true;
        Node.Get<Picture>("frame").Name = isOwn ? "avatars/frame-own" : "avatars/frame-seat";
        if (isNew)
        {
            loading?.Stop();
            loading = Host.Get<AppUtil>().LoadAvatar(this, Node.Get<Picture>("face"), AppUtil.AvatarImageName(player.userId), isOwn);
        }
    }

    /// <param name="isFree">Somebody can still sit down here.</param>
    public void Clear(bool isFree = true)
    {
        Node.Active = isFree;
        Player = null;
        loading?.Stop();
        StopTurn();
        plate.Active = emoticon.Active = false;
        HideResult();
        Node.Find("bubble")!.Active = Node.Find("frame")!.Active = IsOwner = false;
        Node.Get<Picture>("face").Override = null;
    }

    public bool IsOwner { set => Node.Find("owner")!.Active = value; }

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
        plate.Get<Label>("amount").Style = AllIn ? SeatLook.NoMoney : Texts.SeatMoney;
    }

    /// <summary>On his plate, or there when the coins have landed.</summary>
    public long Gold { get; private set; }

    /// <summary>His Gold has changed. It can be told just before the result that explains it.</summary>
    public void ShowMoney(long amount)
    {
        Gold = amount;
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
        Node glow = Node.Find("glow")!;
        glow.FadeTo(glows ? 1 : 0, 0.2);
        glow.Scale = new(1.5f); // it closes in on him: so the eye finds who is next
        glow.ScaleTo(1, 0.35).With(Ease.CubicOut);
        ShowPlate();
        plate.MoveTo(plateHome - new Vector2(0, Place.RingRoom), 0.16).With(Ease.CubicOut);
    }

    /// <summary>A clock runs round him.</summary>
    public bool HasClock { get; private set; }

    public void StopTurn()
    {
        HasClock = glows = false;
        ring.Stop();
        ring.Node.FadeTo(0, 0.12);
        Node.Find("glow")!.FadeTo(0, 0.2);
        ShowPlate();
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
        ring.Node.Scale = new(left is > 0 and < (float)LastSeconds ? 1 + 0.08f * MathF.Pow(left % 1, 4) : 1);
    }

    // ---- results

    /// <summary>What he has won or lost rises to its place over his avatar.</summary>
    /// <param name="beats">It grows and shrinks as long as it is there.</param>
    /// <param name="rises">For so many seconds.</param>
    public void ShowChange(long amount, bool beats = false, double rises = 0.5)
    {
        Label label = change.Get<Label>();
        label.Style = SeatLook.Change(Place, amount);
        label.Text = $"{amount:+#,0;-#,0}";
        change.Active = true;
        change.Alpha = 0;
        change.Position = changeHome - new Vector2(0, 100);
        change.FadeTo(1, 0.25);
        change.MoveTo(changeHome, rises).With(Ease.CubicOut);
        change.StopTweens("scale");
        change.Scale = new(1);
        if (beats)
        {
            change.ScaleTo(1.2f, 1).With(Ease.QuadInOut, loops: -1, backAndForth: true);
        }
    }

    public void HideChange() => change.FadeAway(0.25);

    /// <summary>Light and confetti round the winner.</summary>
    public void Celebrate()
    {
        wins = true;
        ShowPlate();
        Node rays = Node.Find("rays")!;
        (rays.Active, rays.Alpha, rays.Scale) = (true, 0.9f, new(0.4f));
        rays.ScaleTo(1, 0.4).With(Ease.BackOut);
        rays.RotateBy(-90, RaysTurn).With(Ease.Linear);
        rays.FadeAway(0.6).With(Ease.QuadIn, delay: RaysTurn - 0.6);
        Node.Get<Sparks>("confetti").Burst(14);
    }

    /// <summary>He only looks on at a great moment.</summary>
    public bool InShadow
    {
        set
        {
            Node.Find("shadow")!.FadeTo(value ? 1 : 0, 0.25);
            foreach (string badge in (string[])["word", "owner", "mark"])
            {
                Node.Find(badge)?.VeilTo(value ? 0.55f : 0, 0.25);
            }
        }
    }

    /// <summary>Nothing of the match is to be seen any more.</summary>
    public void HideResult()
    {
        coinsLand = 0;
        wins = false;
        AllIn = false; // shows the plate as it is now
        change.Active = false;
        Node.Find("rays")!.Active = false;
        Word.Hide();
    }

    // ---- talk

    public void Say(string text) => Node.Get<ChatBubble>("bubble").Say(text);

    /// <summary>Shows a picture of his mood on his avatar; a newer one starts again.</summary>
    public void Emote(string picture)
    {
        emoticon.Get<Picture>().Name = picture;
        emoticon.Active = true;
        emoticon.Alpha = 1;
        emoticon.Scale = new(0.4f);
        emoticon.ScaleTo(1.2f, 0.7).With(Ease.BounceOut);
        emoticon.Animate("stay", 0, 1, 4, static _ => { }).Then(() => emoticon.Active = false);
    }
}
