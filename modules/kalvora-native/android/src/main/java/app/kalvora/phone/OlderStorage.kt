package app.kalvora.phone

import android.content.Context
import android.database.sqlite.SQLiteDatabase

private const val DATABASE = "RKStorage"
private const val TABLE = "catalystLocalStorage"

/** React Native's former key-value store, in which earlier versions of the app kept their documents. */
class OlderStorage(private val context: Context) {
  fun read(key: String): String? = withDatabase { database ->
    database.query(TABLE, arrayOf("value"), "key = ?", arrayOf(key), null, null, null).use { rows ->
      if (rows.moveToFirst()) rows.getString(0) else null
    }
  }

  fun remove(keys: List<String>) {
    withDatabase { database ->
      database.delete(TABLE, "key IN (${keys.joinToString(",") { "?" }})", keys.toTypedArray())
    }
  }

  /** Yields null on a phone that no earlier version ran on: opening the database would make it. */
  private fun <T> withDatabase(ask: (SQLiteDatabase) -> T): T? {
    val file = context.getDatabasePath(DATABASE)
    if (!file.exists()) {
      return null
    }
    return SQLiteDatabase.openDatabase(file.path, null, SQLiteDatabase.OPEN_READWRITE).use(ask)
  }
}
