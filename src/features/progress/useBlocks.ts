import { inject, provide, type InjectionKey } from 'vue'

interface Block {
  state: { error: string }
  reload: () => unknown
}
const BLOCKS: InjectionKey<Block[]> = Symbol('blocks')

/**
 * The blocks of a page, also those of the components inside it. The result tries all that have failed again: what
 * kept one from coming has mostly kept the others.
 */
export function useBlocks(...own: Block[]) {
  const blocks = inject(BLOCKS, null) ?? []
  blocks.push(...own)
  provide(BLOCKS, blocks)
  return () => blocks.filter(({ state }) => state.error).forEach((block) => void block.reload())
}
