/** Same length, and every element of the first is also in the second; the number of occurrences is not compared. */
export const equalElements = (a: readonly unknown[], b: readonly unknown[]): boolean =>
  a.length === b.length && a.every((element) => b.includes(element));

export const shuffle = <E>(list: readonly E[]): E[] => {
  const shuffled = [...list];
  for (let last = shuffled.length - 1; last > 0; last--) {
    const chosen = Math.floor(Math.random() * (last + 1));
    [shuffled[last], shuffled[chosen]] = [shuffled[chosen], shuffled[last]];
  }
  return shuffled;
};
