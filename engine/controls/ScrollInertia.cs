namespace Korval.Engine;

/// <summary>Measures how fast the player drags something, so that it keeps moving for a while after its release.</summary>
internal sealed class ScrollInertia
{
    private const float MinSpeedAtRelease = 100;
    private const float MeasurementSmoothingSeconds = 0.04f;

    // Units per second.
    private float speed;
    private float distanceSinceMeasurement;
    private double lastMeasurementTime;

    public bool IsDragging { get; private set; }

    /// <summary>Whether the released content still moves so fast that the player notices it.</summary>
    public bool IsMovingVisibly => !IsDragging && Math.Abs(speed) >= MinSpeedAtRelease;

    public void BeginDrag()
    {
        IsDragging = true;
        distanceSinceMeasurement = 0;
    }

    public void Drag(float distance) => distanceSinceMeasurement += distance;

    /// <summary>Ends the drag and returns the speed, which is 0 after a slow drag.</summary>
    public float EndDrag(double now)
    {
        if (distanceSinceMeasurement != 0)
        {
            MeasureSpeed(now);
        }

        IsDragging = false;
        speed = Math.Abs(speed) < MinSpeedAtRelease ? 0 : speed;
        return speed;
    }

    /// <summary>Stops the movement. A drag continues.</summary>
    public void Stop() => speed = 0;

    public void Cancel()
    {
        IsDragging = false;
        Stop();
    }

    /// <summary>Must be called in each frame. Returns how far the released content moves in this frame.</summary>
    public float Update(double now, double seconds)
    {
        MeasureSpeed(now);
        if (IsDragging || Math.Abs(speed) <= 1)
        {
            return 0;
        }

        // The speed falls to 5 % within each second. The distance is the speed lost in this frame times 1 / ln 20, about 1 / 3.
        float speedFactor = MathF.Pow(0.05f, (float)seconds);
        float distance = speed * (1 - speedFactor) / 3;
        speed *= speedFactor;
        return distance;
    }

    // A mouse can report one movement per frame or ten, so the speed is measured as distance per time, once per frame.
    private void MeasureSpeed(double now)
    {
        float seconds = (float)(now - lastMeasurementTime);
        lastMeasurementTime = now;
        if (IsDragging && seconds > 0)
        {
            speed += (distanceSinceMeasurement / seconds - speed) * (1 - MathF.Exp(-seconds / MeasurementSmoothingSeconds));
            distanceSinceMeasurement = 0;
        }
    }
}
