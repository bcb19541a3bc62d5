/*
 * Fixes the rules for changing a GardenData tree: when writes are allowed, when readers and
 * watchers hear of them, and what a change set records. Most tests change the tree through Write,
 * which opens a transaction scope around an action and commits when the scope closes. Computed
 * values and reactions hang on the controller's lifetime, while SelfChanged watchers hang on the
 * values themselves. The last test covers errors in building a tree.
 */
namespace Grellix.Framework.Tests;

public class TransactionTests
{
    /// <summary>
    /// The test framework makes a new instance for each test, so each starts with an untouched tree
    /// at version 0.
    /// </summary>
    readonly UdRoot<GardenData> root = GardenData.New();
    readonly LifetimeController controller = new();

    GardenData Garden => root.Value;

    void Write(Action write)
    {
        using (root.BeginTransactionScope()) write();
    }

    [Fact]
    public void Without_a_transaction_nothing_can_be_written()
    {
        Write(() =>
        {
            Garden.Steps.Add(1);
            Garden.Stock.Add("hay", 5);
            Garden.Beds.Lookup.Create("a");
        });
        var before = root.ToString();

        // Removing what isn't there, such as 9 or "none", must throw as well: the transaction is
        // checked whether or not anything would change.
        Action[] writes =
        [
            () => Garden.Visitors.Value = 1, () => Garden.Visitors.Dirty(),
            () => Garden.Steps.Add(2), () => Garden.Steps[0] = 2, () => Garden.Steps.Remove(1), () => Garden.Steps.Remove(9), () => Garden.Steps.Clear(),
            () => Garden.Stock.Add("x", 1), () => Garden.Stock["hay"] = 1, () => Garden.Stock.Remove("hay"), () => Garden.Stock.Clear(),
            () => Garden.Beds.Lookup.Create("b"), () => Garden.Beds.Lookup.Remove("a"), () => Garden.Beds.Lookup.Remove("none"),
        ];
        foreach (var write in writes)
            Assert.Equal("Cannot modify user data outside of transaction", Assert.Throws<InvalidOperationException>(write).Message);
        Assert.Equal(before, root.ToString());

        // Warmth is of a kind that can be written without a transaction.
        Garden.Warmth.Value = 20;
        Assert.Equal(20, Garden.Warmth.Value);
    }

    [Fact]
    public void Readers_see_each_write_at_once_and_react_when_it_is_committed()
    {
        var reacted = "";
        // Goes from 0 to 4 with the visitors, to 5 with a step, to 8 with a bed of the default
        // height 3, and to 9 when that height becomes 4.
        var sum = new Computed<int>(controller.Lifetime, () => Garden.Visitors.Value + Garden.Steps.Count + Garden.Beds.Lookup.Select(bed => bed.Height.Value).Sum());
        Reaction.On(controller.Lifetime, () => sum.Value, value => reacted += $"{value} ");
        Reaction.On(controller.Lifetime, () => sum.Value >= 9, isBig =>
        {
            // Opens a transaction of its own, which works only because reactions run after the
            // first one has closed.
            if (isBig) Write(() => Garden.IsOpen.Value = true);
        });

        Write(() =>
        {
            Garden.Visitors.Value = 4;
            Assert.Equal(4, sum.Value);
            Garden.Steps.Add(1);
            Assert.Equal(5, sum.Value);
            Garden.Beds.Lookup.Create("a");
            Assert.Equal(8, sum.Value);
            Garden.Beds.Get("a").Height.Value = 4;
            Assert.Equal(("0 ", 9), (reacted, sum.Value));
        });
        // The values 4, 5 and 8 were never reported: the reaction ran once at the start and once
        // after the commit.
        Assert.Equal(("0 9 ", true), (reacted, Garden.IsOpen.Value));
    }

    [Fact]
    public void Only_enumerating_records_is_tracked_not_enumerating_values()
    {
        var (values, records) = (0, 0);
        // Multiplying by 0 reads the values without changing the count, so the variable tells how
        // often the reaction ran. Both run once when created; only the one over the beds runs
        // again.
        _ = new Reaction(controller.Lifetime, () => values += 1 + 0 * Garden.Steps.Sum());
        _ = new Reaction(controller.Lifetime, () => records += 1 + 0 * Garden.Beds.Lookup.Count(_ => true));
        Write(() =>
        {
            Garden.Steps.Add(1);
            Garden.Beds.Lookup.Create("a");
        });
        Assert.Equal((1, 2), (values, records));
    }

    [Fact]
    public void Watchers_are_told_in_tree_order_when_all_is_clean_and_may_write_again()
    {
        var told = "";
        Write(() =>
        {
            Garden.Beds.Lookup.Create("a");
            Garden.Beds.Lookup.Create("b");
        });
        var (a, b) = (Garden.Beds.Get("a"), Garden.Beds.Get("b"));
        b.Height.SelfChanged += () => told += "b ";
        a.Height.SelfChanged += () => told += "a ";
        Garden.Beds.Lookup.SelfChanged += () =>
        {
            told += "beds ";
            // This inner transaction tells its own watchers when it closes, so "level" comes
            // before the outer one goes on to "a" and "b".
            Write(() => Garden.Level.Value = Garden.Beds.Lookup.Count);
        };
        Garden.Level.SelfChanged += () => told += "level ";
        Garden.Visitors.SelfChanged += () =>
        {
            told += "visitors ";
            // The failure must not keep the other watchers from being told; it comes out of Write
            // once they have run.
            throw new InvalidOperationException("crowded");
        };
        var reacted = 0;
        _ = new Reaction(controller.Lifetime, () => reacted += 1 + 0 * (Garden.Level.Value + a.Height.Value));

        var failure = Assert.Throws<InvalidOperationException>(() => Write(() =>
        {
            b.Height.Value = 1;
            // Two writes to one value give a single call, and a is told before b although b was
            // written first.
            b.Height.Value = 2;
            a.Height.Value = 1;
            Garden.Warmth.Value = 3;
            Garden.Beds.Lookup.Create("c").Height.Value = 5;
            Garden.Visitors.Value = 0;
        }));
        // The reaction ran once at the start and once for the changes to both level and height.
        Assert.Equal(("crowded", "visitors beds level a b ", 2, false), (failure.Message, told, reacted, root.IsTransactionActive));

        told = "";
        // A transaction without writes tells nobody, and nothing is left over from the one that
        // failed.
        Write(() => { });
        Assert.Equal("", told);
    }

    [Fact]
    public void A_removed_record_stays_readable_and_is_no_longer_reported()
    {
        Write(() => Garden.Beds.Lookup.Create("a").Height.Value = 7);
        var bed = Garden.Beds.Get("a");
        var told = 0;
        bed.Height.SelfChanged += () => told++;

        Write(() =>
        {
            // This change comes before the removal in the same transaction, yet it isn't reported,
            // because the bed is out of the tree at the commit.
            bed.Height.Value = 8;
            Assert.True(Garden.Beds.Lookup.Remove(bed));
            Assert.False(Garden.Beds.Lookup.Remove("a"));
            // The key is free again at once, and the new bed starts from the default height, not
            // from the removed bed's 8.
            Assert.Equal(3, Garden.Beds.Lookup.Create("a").Height.Value);
        });
        Write(() => bed.Height.Value = 9);
        Assert.Equal((9, 0, 3), (bed.Height.Value, told, Garden.Beds.Get("a").Height.Value));
        Assert.Throws<KeyNotFoundException>(() => Garden.Beds.Get("none"));
        Assert.Throws<ArgumentException>(() => Write(() => Garden.Beds.Lookup.Create("a")));
    }

    [Fact]
    public void A_transaction_is_counted_and_can_be_cancelled_until_it_has_written()
    {
        Assert.Equal(1, root.BeginTransaction());
        Assert.Throws<InvalidOperationException>(() => root.BeginTransaction());
        Assert.False(root.HasWrites);
        root.CancelTransaction();
        Assert.Throws<InvalidOperationException>(() => root.CommitTransaction());

        // The cancelled transaction has used up number 1.
        Assert.Equal(2, root.BeginTransaction());
        // Removing a missing key changes nothing but counts as a write, and from then on the
        // transaction can only be committed.
        Garden.Stock.Remove("nothing");
        Assert.True(root.HasWrites);
        Assert.Throws<InvalidOperationException>(root.CancelTransaction);
        root.CommitTransaction();
        Assert.Equal((2, false), (root.TransactionVersion, root.IsTransactionActive));
    }

    [Fact]
    public void A_change_set_tells_what_a_transaction_did()
    {
        Write(() => Garden.Beds.Lookup.Create("old"));
        var text = new UdDebugStringDataChangeSet();
        var journal = new UdMessagePackDataChangeSet();
        // Both change sets record the same work, but the second round finds "new" and the price
        // 1500 already there. The journal still lists the price, and "new" as added without a
        // removal before it.
        foreach (var changes in new UdDataChangeSet[] { text, journal })
        {
            root.BeginTransaction();
            Garden.Beds.Lookup.Remove("old");
            Garden.Beds.Lookup.Remove("new");
            Garden.Beds.Lookup.Create("new").Height.Value = 5;
            Garden.Price.Value = 1500;
            // Appears in neither result, so changes to Warmth aren't recorded even within a
            // transaction.
            Garden.Warmth.Value++;
            root.CommitTransaction(changes);
            // Brings "old" back, so that the second round has something to delete too.
            if (changes == text) Write(() => Garden.Beds.Lookup.Create("old"));
        }

        // Removing "new" while it was missing leaves no line. The height stands both in the
        // content of the new bed and on a line of its own, and the price comes first although it
        // was written after the beds.
        Assert.Equal(
            """
             + price/ = 1.50K
             - beds/list/old/
             + beds/list/new/ = {"plant":"","height":5,"marks":{}}
             + beds/list/new/height/ = 5

            """,
            text.Stringify());

        var bytes = new System.Buffers.ArrayBufferWriter<byte>();
        journal.WriteTo(bytes);
        Assert.Equal(
            """[["add","price",1500],["del","beds","list","old",null],["add","beds","list","new",{"plant":"","height":5,"marks":{}}],["add","beds","list","new","height",5]]""",
            MessagePack.MessagePackSerializer.ConvertToJson(bytes.WrittenMemory));
    }

    [Fact]
    public void A_key_stands_once_in_a_record_and_values_have_no_children()
    {
        var failure = Assert.Throws<UdDuplicatedPropertyKeyException>(() => UdRoot.Create(static args => new TwinData(args)));
        Assert.Equal("Duplicated key 'twin' in TwinData", failure.Message);
        // Visitors is a plain value, so it can't be the parent of a record.
        Assert.Throws<InvalidOperationException>(() => new MarkData(new UdArgs(Garden.Visitors, "x")));
    }

    sealed class TwinData : UdObject
    {
        public TwinData(UdArgs args) : base(args)
        {
            UdValue<int> one = Child("twin"), two = Child("twin");
            _ = (one, two);
        }
    }
}
