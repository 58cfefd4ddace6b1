namespace Korval.CardTable.List;

/// <summary>Brings the player into a room of the card game on the server. Only there can the client list bets and tables.</summary>
internal sealed class RoomEntrance : Component
{
    /// <summary>How far the player has entered a game.</summary>
    private enum Position { Lobby, Game, Room, Table }

    private bool isEnteringPlace;

    /// <summary>The number of places (game, room) between the player and the lobby, including one that they are just entering.</summary>
    public int PlacesToLeave => TableLocation.ServerPlacesToEnterFromLobby - Table.ServerPlacesToEnter + (isEnteringPlace ? 1 : 0);

    private TableLocation Table => Host.Get<SessionData>().table!;

    /// <summary>Enters the game and its room, unless the player is already there.</summary>
    public void Enter(Action onEntered, Action onFailed)
    {
        if (Table.ServerPlacesToEnter == 0)
        {
            onEntered();
            return;
        }

        string placeId = Table.ServerPlacesToEnter == TableLocation.ServerPlacesToEnterFromLobby ? Table.Game.ServerKey : "0";
        isEnteringPlace = true;
        this.Send(new OutgoingRequest("ENTER_CHILD_PLACE").WriteAsciiString(placeId).WriteString("").WriteByte(0), _ =>
        {
            isEnteringPlace = false;
            SetPlacesToEnter(Table.ServerPlacesToEnter - 1);
            Enter(onEntered, onFailed);
        }, onFailed: () =>
        {
            isEnteringPlace = false;
            onFailed();
        });
    }

    /// <summary>Asks the server where the player is, leaves other games unless a match is running there, and enters the room.</summary>
    public void LocatePlayerAndEnter(Action onEntered, Action onFailed)
    {
        UntilDestroyed.Run(LocateAndEnter());

        IEnumerator<Wait> LocateAndEnter()
        {
            const double PathTimeoutSeconds = 2; // the server may not reply at all
            List<GameInfo?>? places = null;
            yield return this.SendAndWait(
                new("GET_CURRENT_PATH"),
                reply => places = ServerPlace.ReadAll(reply).ConvertAll(FindGame),
                hidesErrors: true,
                timeoutSeconds: PathTimeoutSeconds);
            if (places != null)
            {
                int gameIndex = places.FindIndex(static place => place != null);
                GameInfo? game = gameIndex < 0 ? null : places[gameIndex];
                Position position = game == null ? Position.Lobby : (Position)(places.Count - gameIndex);
                bool isInThisGame = game?.ServerKey == Table.Game.ServerKey;
                bool isPlaying = false;
                if (position >= Position.Table)
                {
                    yield return this.SendAndWait(
                        TableSnapshot.Request,
                        table => isPlaying = TableSnapshot.Read(table) is { IsPlaying: true, MySlot: >= 0 },
                        hidesErrors: true);
                }

                if (isPlaying && !isInThisGame)
                {
                    Host.Get<AppUtil>().ShowMessage($"Ván {game!.Name} của bạn chưa kết thúc. Hãy vào lại game đó để chơi tiếp.");
                    onFailed();
                    yield break;
                }

                if (!isPlaying)
                {
                    Position nearestPosition = isInThisGame ? Position.Room : Position.Lobby;
                    for (; position > nearestPosition; position--)
                    {
                        this.Send(ServerPlace.LeaveRequest);
                    }
                }

                SetPlacesToEnter(Math.Max(0, Position.Room - position));
            }

            Enter(onEntered, onFailed);
        }
    }

    private GameInfo? FindGame(ServerPlace place) => Host.Get<GameRegistry>().Games.FirstOrDefault(game => game.ServerKey == place.Id);

    private void SetPlacesToEnter(int count) => Host.Get<SessionData>().table = Table with { ServerPlacesToEnter = count };
}
