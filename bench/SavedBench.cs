/*
 * Measures the tree of saved data: committing a change, writing the tree to memory, and saving it
 * through UserDataService. Tree fills a root with numbered records, and Commit changes one of them
 * in a transaction. Most checks compare a small tree with a large one, to show whether the cost
 * grows with the number of records.
 */
using System.Buffers;

namespace Grellix.Bench;

static class SavedBench
{
    public static void Run()
    {
        var (few, many) = (Tree(100), Tree(100_000));
        // Tree names its records "0" to count - 1, so both keys exist and lie in the middle.
        var (one, other) = (few.Value.Lookup.Get("50"), many.Value.Lookup.Get("50000"));
        Measure.AtMost(0, Measure.Bytes(() => Commit(few, one)), "bytes to commit one changed value");
        Measure.Show(2, Measure.Ratio(() => Commit(many, other), () => Commit(few, one)), "times as long among 100,000 records as among 100");
        Measure.AtMost(0, Measure.Bytes(() =>
        {
            few.BeginTransaction();
            few.CommitTransaction();
        }), "bytes for an empty transaction");

        // Made large beforehand and used for every Save, so that a growing buffer isn't counted as
        // memory for writing.
        var buffer = new ArrayBufferWriter<byte>(10_000_000);
        var (half, whole) = (Tree(10_000), Tree(20_000));
        Measure.AtMost(100, Measure.Bytes(() => Save(whole), 10), "bytes to write 20,000 records");
        Measure.Show(2.2, Measure.Ratio(() => Save(whole), () => Save(half), 1), "times as long to write twice the records");

        var folder = Directory.CreateTempSubdirectory("grellix-bench-").FullName;
        PlayerData.Open(folder);
        var (small, large) = (BytesToSave(100), BytesToSave(10_000));
        // The difference leaves out what a save takes however many records there are.
        Measure.AtMost(100, large - small, "bytes more to save 10,000 records to a file than 100");
        Directory.Delete(folder, recursive: true);

        void Save(UdRoot root)
        {
            // Starts again at the front but keeps the array. Without this each save would be
            // appended to the last.
            buffer.ResetWrittenCount();
            UdRoot.Serialize(root, buffer);
        }
    }

    static double BytesToSave(int records)
    {
        using var lifetime = new LifetimeController();
        var service = new UserDataService<UdRepo<Record>>(lifetime.Lifetime, new Analytics(), Make, new FolderCloudSaves());
        // Loading goes on while frames are turned, so the loop turns them until it has completed.
        var loading = service.LoadOrCreateUserData();
        while (!loading.IsCompleted) Frame.Turn(0.1);
        // The scope ends with the loop, so filling the records is over before saving is measured.
        using (service.Root.BeginTransactionScope())
            for (var i = 0; i < records; i++) service.UserData.Value.Lookup.GetOrCreate($"{i}", out _);
        return Measure.Bytes(service.SaveUserData, 20);
    }

    static UdRepo<Record> Make(UdArgs args) => new(args, static args => new Record(args));

    static void Commit(UdRoot root, Record record)
    {
        root.BeginTransaction();
        record.Number.Value++;
        root.CommitTransaction();
    }

    static UdRoot<UdRepo<Record>> Tree(int count)
    {
        var root = UdRoot.Create(Make);
        // Ends when the method returns, so the caller gets the root with its records committed and
        // can begin transactions of its own.
        using var scope = root.BeginTransactionScope();
        for (var i = 0; i < count; i++) root.Value.Lookup.Create($"{i}").Number.Value = i;
        return root;
    }

    sealed class Record : UdObject
    {
        public readonly UdValue<int> Number;
        public readonly UdValue<BigDouble> Amount;

        public Record(UdArgs args) : base(args)
        {
            // The same call fills both fields: its result converts to the type of the field.
            Number = Child("number");
            Amount = Child("amount");
        }
    }
}
