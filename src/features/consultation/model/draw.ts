export const drawIndex = (count: number) => Math.floor(Math.random() * count)

/** One of them by chance; nothing when there are none. */
export const draw = <Item>(items: readonly Item[]) => items[drawIndex(items.length)]
