import type { ContentBlock } from '@/api/community'
import type { Seed } from '../../core'
import { pictureAddress } from '../../simulator/pictures'
import { acute } from './acute'
import type { Cover } from './cover'
import { study } from './study'
import { ward } from './ward'

export interface Article {
  id?: string
  /** Days before the world's first day; those of the day itself are two hours old. */
  day: number
  clock?: string
  cover: Cover
  title: string
  summary: string
  source: string
  tags: string[]
  views: number
  likes: number
  /** Where it stands, when only its summary is told here. */
  link?: string
  /** Markdown; "## " begins a heading, a picture names one of the simulator's drawings. */
  body: string
}

export interface NewsArticle {
  id: string
  cover: Cover
  title: string
  summary: string
  source_site: string
  source_url?: string
  published_at: string
  tags: string[]
  content_blocks: ContentBlock[]
  view_count: number
  /** Likes from before this world began. */
  early_likes: number
  likers: string[]
}

function block(text: string): ContentBlock {
  const heading = /^## (.+)$/.exec(text)
  if (heading) return { type: 'heading', content: heading[1] }
  const picture = /^!\[(.+)\]\((.+)\)$/.exec(text)
  if (picture) return { type: 'image', caption: picture[1], image_url: pictureAddress(picture[2]!) }
  return { type: 'paragraph', content: text }
}

/** A text as the blocks in which it travels. */
export const blocks = (body: string) =>
  body
    .trim()
    .replaceAll(/^(## .+)\n(?!\n)/gm, '$1\n\n')
    .split(/\n{2,}/)
    .filter(Boolean)
    .map(block)

/** All articles, the latest first. */
export const seedNews = (seed: Seed): NewsArticle[] =>
  [...acute, ...ward, ...study]
    .toSorted((one, other) => one.day - other.day)
    .map(({ id, day, clock, cover, title, summary, source, link, tags, views, likes, body }, index) => ({
      id: id ?? `news${201 + index}`,
      cover,
      title,
      summary,
      source_site: source,
      source_url: link,
      published_at: clock ? seed.at(-day, clock) : seed.ago({ hours: 2 }),
      tags,
      content_blocks: blocks(body),
      view_count: views,
      early_likes: likes,
      likers: [],
    }))
