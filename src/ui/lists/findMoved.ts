/** The rows that have changed their place among the others, and not only made room or closed a gap. */
export function findMoved<Row>(former: readonly Row[], rows: readonly Row[]): ReadonlySet<Row> {
  const formerPlaces = new Map(former.map((row, place) => [row, place]));
  const kept = rows.filter((row) => formerPlaces.has(row));
  const places = kept.map((row) => formerPlaces.get(row)!);
  // The others are the most that are still in the same order: for each number of them, the one with which they can end
  // first, and for each row the one before it.
  const ends: number[] = [];
  const before: (number | undefined)[] = [];
  places.forEach((place, index) => {
    let [start, end] = [0, ends.length];
    while (start < end) {
      const middle = (start + end) >> 1;
      if (places[ends[middle]!]! < place) {
        start = middle + 1;
      } else {
        end = middle;
      }
    }
    before[index] = ends[start - 1];
    ends[start] = index;
  });
  const moved = new Set(kept);
  for (let index = ends.at(-1); index !== undefined; index = before[index]) {
    moved.delete(kept[index]!);
  }
  return moved;
}
