using System.Numerics;

namespace Korval.CardTable;

/// <summary>A seat at the table and everything shown there. The table decides what a seat shows; this class contains no rules.</summary>
public sealed class Seat : Component
{
    private const double RaysSeconds = 3.5, RingPulseSeconds = 5, PlayerFadeSeconds = 0.2;

    // The nodes and controls of the seat. SeatLook assigns them.
    internal Node freeSign = null!, namePlate = null!, rays = null!, glow = null!, shade = null!, ownerBadge = null!;
    internal Picture avatarPicture = null!, avatarFrame = null!, emoticon = null!;
    internal Label name = null!, goldChange = null!;
    internal SeatGold seatGold = null!;
    internal ProgressRing ring = null!;
    internal ParticleEffect confetti = null!;
    internal Button avatar = null!;
    internal ChatBubble chatBubble = null!;

    private Vector2 namePlateBasePosition, statusTagBasePosition, goldChangeBasePosition;
    private bool isGlowing, isWinner;

    public required SeatLayout Layout { get; init; }

    /// <summary>The player at this seat; null if it is free.</summary>
    public SeatPlayer? Player { get; private set; }

    public required TextTag StatusTag { get; init; }

    /// <summary>The centre of the avatar on the canvas, counted from the lower left corner. Coins fly from and to this point.</summary>
    public Vector2 Centre => new(Layout.X, Host.CanvasHeight - Layout.Y);

    public Action? Pressed { set => avatar.Clicked = value; }

    protected override void OnCreated()
    {
        namePlateBasePosition = namePlate.Position;
        statusTagBasePosition = StatusTag.Node.Position;
        goldChangeBasePosition = goldChange.Node.Position;
    }

    // ---- player

    // The parts that are visible only while somebody sits here.
    private Node[] PlayerParts => [namePlate, avatarPicture.Node, avatarFrame.Node];

    public void Show(SeatPlayer player, bool isOwn)
    {
        bool wasVisible = Node.Active;
        Node.Active = true;
        bool isNew = (Player?.userId, Player?.userName) != (player.userId, player.userName);
        Player = player;
        name.UsesMarkup = false;
        name.Text = AppUtil.TruncateText(player.userName, 10);
        avatarFrame.Name = isOwn ? "avatars/frame-own" : "avatars/frame-seat";
        if (isNew)
        {
            seatGold.Reset(player.chips, isOwn);
            avatarPicture.Name = isOwn ? Host.Get<SessionData>().avatarSprite : Avatars.GetPictureName(player.userId);
            freeSign.FadeOut(wasVisible ? PlayerFadeSeconds : 0);
            foreach (Node part in PlayerParts)
            {
                part.ShowImmediately(); // a player who sat here may still be fading out
                part.FadeIn();
            }
        }
    }

    /// <param name="isFree">Whether somebody can sit down here. Otherwise the seat is hidden.</param>
    public void Clear(bool isFree = true)
    {
        Node.Active = isFree;
        if (Player != null)
        {
            Player = null;
            Array.ForEach(PlayerParts, static part => part.FadeOut(PlayerFadeSeconds));
            freeSign.ShowImmediately();
            freeSign.FadeIn();
        }

        StopTurn();
        HideResult();
        chatBubble.Node.Active = emoticon.Node.Active = IsOwner = false;
    }

    public bool IsOwner { set => ownerBadge.Active = value; }

    /// <summary>Whether the player has bet all their Gold.</summary>
    public bool IsAllIn
    {
        get;
        set
        {
            field = value;
            UpdateNamePlate();
        }
    }

    private void UpdateNamePlate()
    {
        Surface namePlateOutsideTurn = IsAllIn ? SeatLook.NamePlateAllIn : SeatLook.NamePlate;
        namePlate.Get<DrawingView>().Drawing = isGlowing || isWinner ? SeatLook.NamePlateDuringTurn : namePlateOutsideTurn;
        seatGold.IsAllIn = IsAllIn;
    }

    /// <inheritdoc cref="SeatGold.Amount"/>
    public long Gold => seatGold.Amount;

    /// <inheritdoc cref="SeatGold.Update"/>
    public void UpdateGold(long gold, double receivedTime) => seatGold.Update(gold, receivedTime);

    /// <inheritdoc cref="SeatGold.Delay"/>
    public void DelayBalance(double seconds) => seatGold.Delay(seconds);

    // ---- turn

    /// <summary>Shows the remaining time of the player's turn as a ring around the avatar.</summary>
    /// <param name="isGlowing">Whether the avatar also glows, because no other player can act.</param>
    public void StartTurn(double seconds, double elapsedSeconds, bool isGlowing = true)
    {
        HasClock = true;
        this.isGlowing = isGlowing;
        ring.Start(seconds - elapsedSeconds, seconds);
        ring.Node.FadeTo(1, 0.12);
        glow.FadeTo(isGlowing ? 1 : 0, 0.2);
        glow.Scale = new(1.5f); // the glow contracts around the avatar, which attracts attention to the next player
        glow.ScaleTo(1, 0.35).With(Ease.CubicOut);
        UpdateNamePlate();
        MakeRoomForRing(true);
    }

    /// <summary>Whether the player's clock is running.</summary>
    public bool HasClock { get; private set; }

    public void PauseTurn() => ring.Freeze();

    public void StopTurn()
    {
        HasClock = isGlowing = false;
        glow.FadeTo(0, 0.2);
        UpdateNamePlate();
        HideRing();
    }

    private void HideRing()
    {
        ring.Stop();
        ring.Node.FadeTo(0, 0.12);
        MakeRoomForRing(false);
    }

    private void MakeRoomForRing(bool hasRing)
    {
        Vector2 namePlateOffset = new(0, hasRing ? -Layout.NamePlateOffsetDuringTurn : 0);
        Vector2 statusTagOffset = new(0, hasRing ? Layout.TagRiseDuringTurn : 0);
        namePlate.MoveTo(namePlateBasePosition + namePlateOffset, 0.16).With(Ease.CubicOut);
        StatusTag.Node.MoveTo(statusTagBasePosition + statusTagOffset, 0.16).With(Ease.CubicOut);
    }

    protected override void OnUpdate(double seconds)
    {
        // The ring pulses once per second when little time remains.
        float remainingSeconds = (float)ring.RemainingSeconds;
        if (remainingSeconds > 0 && remainingSeconds < Layout.MinRingSeconds)
        {
            HideRing();
        }

        ring.Node.Scale = new(remainingSeconds is > 0 and < (float)RingPulseSeconds ? 1 + 0.08f * MathF.Pow(remainingSeconds % 1, 4) : 1);
    }

    // ---- results

    /// <summary>Shows the Gold that the player has won or lost. The amount rises to its place over the avatar.</summary>
    /// <param name="isPulsing">Whether the amount keeps growing and shrinking while it is visible.</param>
    public void ShowGoldChange(long gold, bool isPulsing = false, double riseSeconds = 0.5)
    {
        goldChange.Style = SeatLook.GetGoldChangeStyle(Layout, gold);
        goldChange.Text = $"{gold:+#,0;-#,0}";
        Node changeNode = goldChange.Node;
        changeNode.Active = true;
        changeNode.Alpha = 0;
        changeNode.Position = goldChangeBasePosition - new Vector2(0, 100);
        changeNode.FadeTo(1, 0.25);
        changeNode.MoveTo(goldChangeBasePosition, riseSeconds).With(Ease.CubicOut);
        changeNode.StopTweens("scale");
        changeNode.Scale = new(1);
        if (isPulsing)
        {
            changeNode.ScaleTo(1.2f, 1).With(Ease.QuadInOut, loops: -1, backAndForth: true);
        }
    }

    public void HideGoldChange() => goldChange.Node.FadeFromTable();

    /// <summary>Shows rays and confetti around the winner.</summary>
    public void ShowWinEffects()
    {
        isWinner = true;
        UpdateNamePlate();
        rays.Active = true;
        rays.Alpha = 0.9f;
        rays.Scale = new(0.4f);
        rays.ScaleTo(1, 0.4).With(Ease.BackOut);
        rays.RotateBy(-90, RaysSeconds).With(Ease.Linear);
        rays.FadeOut(0.6).With(Ease.QuadIn, delay: RaysSeconds - 0.6);
        confetti.EmitParticles(14);
    }

    /// <summary>Whether the seat is darkened, so that the highlighted players stand out.</summary>
    public bool IsShaded
    {
        set
        {
            shade.FadeTo(value ? 1 : 0, 0.25);
            foreach (Node? badge in (Node?[])[StatusTag.Node, ownerBadge, Node.Find("mark")]) // only some games have a node "mark"
            {
                badge?.AnimateTransparency(value ? 0.55f : 0, 0.25);
            }
        }
    }

    /// <summary>Removes everything that belongs to the previous match from the seat.</summary>
    public void HideResult()
    {
        seatGold.Delay(0);
        isWinner = false;
        IsAllIn = false; // also redraws the name plate
        HideGoldChange();
        rays.FadeFromTable();
        StatusTag.Hide();
    }

    // ---- chat

    public void ShowChatMessage(string text) => chatBubble.ShowMessage(text);

    /// <summary>Shows an emoticon on the player's avatar. A new emoticon replaces the previous one.</summary>
    public void ShowEmoticon(string picture)
    {
        emoticon.Name = picture;
        Node node = emoticon.Node;
        node.Active = true;
        node.Alpha = 1;
        node.Scale = new(0.4f);
        node.ScaleTo(1.2f, 0.7).With(Ease.BounceOut);
        node.Animate("stay", 0, 1, 4, static _ => { }).Then(() => node.Active = false);
    }
}
