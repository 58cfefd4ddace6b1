/*
 * Measures reading a message and delivering one, and prints a line for each. MeasureReading builds
 * a frame in memory, then lets IncomingMessage and a hand-written reader go over the same bytes.
 * MeasureDispatching needs a logged-in TestClient: its server session sends events, and frames run
 * on the same thread until BalanceListener has added them up. Reading reports a ratio of times,
 * delivering a rate and the memory allocated.
 */
using System.Buffers.Binary;
using System.Diagnostics;
using Korval.Engine;
using Korval.Kit;
using Korval.Net;
using Korval.Practice;

namespace Korval.Bench;

/// <summary>Measures how long the client takes to read a message, and to pass a message from the connection to its handler.</summary>
internal static class MessageBench
{
    private const int RowsPerMessage = 50;

    public static void Run()
    {
        MeasureReading();
        MeasureDispatching();
    }

    private static void MeasureReading()
    {
        OutgoingRequest request = new("BALANCE_CHANGED");
        for (int i = 0; i < RowsPerMessage; i++)
        {
            // The row number stays below 50, so it fits the signed byte to which the direct reader
            // casts it.
            request.WriteByte(i).WriteInt(i * 1000).WriteLong(i * 1_000_000L);
        }

        byte[] frame = request.ToBytes(CommandTable.Standard);
        List<double> messageTimes = [], plainTimes = [];
        long sum = 0;
        // The two readers take turns in each round, so a slow phase of the computer doesn't fall
        // on only one of them.
        for (int round = 0; round < 15; round++)
        {
            messageTimes.Add(MeasureMicroseconds(() =>
            {
                IncomingMessage message = new(frame);
                for (int i = 0; i < RowsPerMessage; i++)
                {
                    sum += message.ReadByte() + message.ReadInt() + message.ReadLong();
                }
            }));
            plainTimes.Add(MeasureMicroseconds(() =>
            {
                // Skips the two bytes before the first row. The steps of 1, 5 and 13 follow from
                // the sizes of byte, int and long, so they change with the fields written above.
                int offset = 2;
                for (int i = 0; i < RowsPerMessage; i++)
                {
                    sum += (sbyte)frame[offset] + BinaryPrimitives.ReadInt32BigEndian(frame.AsSpan(offset + 1)) + BinaryPrimitives.ReadInt64BigEndian(frame.AsSpan(offset + 5));
                    offset += 13;
                }
            }));
        }

        double ratio = messageTimes.Min() / plainTimes.Min(); // the lowest time is the most accurate, because other programs can only slow down the measurement
        Console.WriteLine($"{"reading a message",-26}  {ratio,8:0.00} times as long as reading the bytes directly ({messageTimes.Min() * 1000:0} instead of {plainTimes.Min() * 1000:0} ns for {3 * RowsPerMessage} numbers){(sum == 1 ? " " : "")}");
    }

    private static double MeasureMicroseconds(Action read)
    {
        // A single read is too short to time, so the total is divided by the repetitions. The
        // result is in microseconds; the caller multiplies by 1000 to print nanoseconds.
        const int Repetitions = 20_000;
        long start = Stopwatch.GetTimestamp();
        for (int i = 0; i < Repetitions; i++)
        {
            read();
        }

        return Stopwatch.GetElapsedTime(start).TotalMicroseconds / Repetitions;
    }

    private sealed class BalanceListener : Component
    {
        public long Sum;

        protected override void OnCreated() => this.Listen("BALANCE_CHANGED", message => Sum += message.ReadByte() + message.ReadLong() + message.ReadLong());
    }

    private static void MeasureDispatching()
    {
        using TestClient client = new(options: new() { Log = new() });
        client.LogIn();
        BalanceListener listener = new();
        // The listener has to be shown before the first Send, because it subscribes in OnCreated.
        client.Host.Show(new("listener", Box.FillParent, listener));
        Session serverSession = client.Connection!.Session!;
        Send(1_000);

        const int EventCount = 200_000;
        // Counts only what this thread allocates, which includes the writing of the events and the
        // frames. The later division is between whole numbers and drops fractions of a byte.
        long startBytes = GC.GetAllocatedBytesForCurrentThread(), start = Stopwatch.GetTimestamp();
        Send(EventCount);
        double seconds = Stopwatch.GetElapsedTime(start).TotalSeconds;
        long bytesPerEvent = (GC.GetAllocatedBytesForCurrentThread() - startBytes) / EventCount;
        Console.WriteLine($"{"delivering events",-26}  {EventCount / seconds,8:0} per second, {bytesPerEvent} bytes allocated for each, including the practice server");

        void Send(int count)
        {
            for (int i = 0; i < count; i++)
            {
                // The static lambda captures nothing, so passing it adds no closure for each event
                // to the measured bytes.
                serverSession.SendEvent("BALANCE_CHANGED", static message => message.WriteByte(1).WriteLong(1).WriteLong(2));
                if (i % 100 == 99)
                {
                    client.Host.RunFrame();
                }
            }
        }
    }
}
