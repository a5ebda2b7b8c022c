/*
 * Tests the chat storage of SQliteManager on a real database file. Line builds a record whose text
 * is its time and TextsOf reduces records to these texts, so the expected lists can be read as
 * message numbers. Where it matters that data has reached the file, a second manager is opened and
 * queried while the first has not been closed.
 */
using KX.Manager;
using SQliteUtils;

namespace Client.Tests.Services;

public sealed class ChatHistoryTests : IDisposable
{
    private const int Me = 7, World = 1;

    private readonly TemporaryGame game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void Chat_messages_can_be_found_by_sender_or_channel_and_remain_stored_after_a_crash_or_failed_insert()
    {
        var history = new SQliteManager();
        history.InsertAll([Line(1, peer: 3), Line(2, peer: 4), Line(3, peer: 9, channel: 5), Line(4, peer: 3, me: 8), Line(5, peer: 3)]);
        // A program that was killed has not closed its database.
        history = new SQliteManager();
        // Matches 1 and 5 by sender and 2 by channel. Message 3 has another sender and channel,
        // and 4 belongs to another account.
        Assert.Equal(["1", "2", "5"], TextsOf(history.FindRecordsByGbIdOrChannelID(Me, 3, World, 10)));
        // Messages 1, 3 and 5 match here, but the last argument limits the result to one.
        Assert.Equal(["1"], TextsOf(history.FindRecordsByGbIdOrChannelID(Me, 3, 5, 1)));

        var second = (ChatRecord)history.Find(2, typeof(ChatRecord))!;
        // The text would end the statement if it were pasted into the SQL; it has to be stored as
        // plain data.
        second.text = "'; DROP TABLE ChatRecord";
        history.Update(second);
        history.Delete(1, typeof(ChatRecord));
        Assert.Equal([second.text, "3", "4", "5"], TextsOf(history.FindAllChatRecord()));

        // After an error, messages are still stored.
        Assert.Throws<ArgumentException>(() => history.InsertAll([Line(6, peer: 3), "no row"]));
        // Message 6 came before the invalid row and is missing from the list below, so the batch
        // was undone as a whole and does not hold up this insert.
        history.Insert(Line(7, peer: 3));
        Assert.Equal([second.text, "3", "4", "5", "7"], TextsOf(new SQliteManager().FindAllChatRecord()));
    }

    [Fact]
    public void A_batch_of_messages_that_does_not_fit_on_the_disk_is_not_stored_at_all()
    {
        var history = new SQliteManager();
        // At SQLite's default page size of 4096 bytes this leaves 40,960 bytes, too few for the
        // text of 100,000 characters. The first message alone would have fit.
        history.ExecuteSql("PRAGMA max_page_count = 10");
        ChatRecord lost = Line(1, peer: 3), big = Line(2, peer: 3);
        big.text = new string('x', 100_000);
        Assert.Equal(0, history.InsertAll([lost, big, Line(3, peer: 3)]));
        Assert.Empty(history.FindAllChatRecord());
        Assert.Equal(1, history.InsertAll([Line(4, peer: 3)]));

        // The new message has the id that the lost one got before the rollback.
        history.Update(lost);
        // If the lost record had kept its id, the update would have changed this text to "1".
        Assert.Equal(["4"], TextsOf(history.FindAllChatRecord()));
    }

    [Fact]
    public void CheckChatRecordLimit_deletes_the_oldest_messages_of_a_conversation()
    {
        var history = new SQliteManager();
        // Messages of the other side have the two participants swapped. The oldest by time are inserted last, as if the clock had been set back.
        for (int time = 12; time > 0; time--) history.Insert(time % 2 == 0 ? Line(time, peer: 3, channel: 4) : Line(time, peer: 4, channel: 3));
        // Belongs to another channel, so it neither counts towards the limit nor is deleted,
        // although it is the oldest of all.
        history.Insert(Line(0, peer: 3, channel: 5));
        Assert.False(history.CheckChatRecordLimit(Me, 3, 4, 12));
        // The conversation has twelve messages: a limit of 12 deletes nothing, and a limit of 10
        // removes those with the times 1 and 2.
        Assert.True(history.CheckChatRecordLimit(Me, 3, 4, 10));
        Assert.Equal(["12", "11", "10", "9", "8", "7", "6", "5", "4", "3", "0"], TextsOf(history.FindAllChatRecord()));
    }

    [Fact]
    public void SQL_statements_cannot_create_other_database_files()
    {
        var history = new SQliteManager();
        string other = Path.Combine(Folders.Lasting, "other.db");
        history.ExecuteSql($"ATTACH '{other}' AS other");
        history.ExecuteSql($"VACUUM INTO '{other}'");
        Assert.False(File.Exists(other));
    }

    [Theory]
    [InlineData("sqlite/sorvathdata.db")]
    [InlineData("sqlite")]
    public void A_chat_database_that_is_damaged_or_cannot_be_created_is_replaced_by_a_new_one(string damaged)
    {
        // In the first case the database file holds garbage; in the second a file takes the place
        // of the folder, so the folder can't be created.
        game.Write(damaged, new string('x', 5000));
        var history = new SQliteManager();
        Assert.Equal(1, history.ExecuteSql("INSERT INTO ChatRecord (text) VALUES (?1)", "kept"));
        Assert.Equal(["kept"], TextsOf(history.FindAllChatRecord()));
    }

    private static ChatRecord Line(int time, long peer, long channel = World, long me = Me) => new() { mygbId = me, gbId = peer, channelID = channel, time = time, text = $"{time}" };

    private static IEnumerable<string?> TextsOf(List<ChatRecord> lines) => lines.Select(static line => line.text);
}
