/*
 * Turns the PAGES table into route records, matching each entry with a page component found by
 * file name. An entry without a file gets a placeholder and the building flag. Entries flagged
 * soon are also queued for early loading, and developer pages are appended outside production.
 */
import type { Component } from 'vue'
import type { RouteRecordRaw } from 'vue-router'
import HomePage from '@/features/home/HomePage.vue'
import { PAGES, type ExamsShown, type PageInfo } from '@/lib/pages'
import { soon, type LoadPage } from './pageLoading'

declare module 'vue' {
  interface ComponentCustomOptions {
    /** The page begins with a dark header: the phone's clock turns light over it. */
    darkTop?: boolean
  }
}

declare module 'vue-router' {
  interface RouteMeta extends Omit<PageInfo['flags'], 'soon'>, Partial<ExamsShown> {
    title?: string
    parent?: string
    /** The page is still to come. */
    building?: boolean
  }
}

/**
 * One function serves all pages that use it, so soon queues it once, however many of them are
 * early.
 */
const building = () => import('./BuildingPage.vue')
const buildingTab = () => import('./BuildingTab.vue')
const stillToCome = (name: string) => (name === 'MedicalCase' || name === 'Exam' ? buildingTab : building)

/**
 * Keys are bare file names: HomeDashboardPage.vue becomes "HomeDashboard". Folders don't count, so
 * two pages of the same name would collide and the later one would win.
 */
const files = new Map(
  Object.entries(
    import.meta.glob<{ default: Component }>([
      '../{features,notifications}/**/*Page.vue',
      '!../features/dev/**',
      // part of the first screen
      '!../features/home/HomePage.vue',
    ]),
  ).map(([file, load]) => [file.replace(/.*\/(\w+)Page\.vue$/, '$1'), load as LoadPage]),
)

const pageRoutes = Object.entries<PageInfo>(PAGES).map(
  ([name, { path, title, flags, parent, file, exams }]): RouteRecordRaw => {
    // soon only steers loading and is taken out here, so it doesn't end up in the route's meta.
    const { soon: early, ...meta } = flags
    // An entry's file wins over its name, which lets several routes share one component.
    const ready = name === 'Home' ? HomePage : files.get(file || name)
    const load = ready ?? stillToCome(name)
    return {
      path,
      name,
      component: early ? soon(load as LoadPage) : load,
      meta: {
        title,
        ...meta,
        ...(parent && { parent }),
        ...exams,
        ...(!ready && { building: true }),
      },
    }
  },
)

export const routes: RouteRecordRaw[] = [...pageRoutes, { path: '/settings', redirect: '/settings/account' }]

if (import.meta.env.MODE !== 'production') {
  const pages = import.meta.glob<{ default: Component }>('../features/dev/*Page.vue')
  for (const [file, load] of Object.entries(pages)) {
    const name = file.replace(/.*\/(\w+)Page\.vue$/, '$1')
    // A file FooPage.vue opens at /dev/foo under the name DevFoo.
    routes.push({
      path: `/dev/${name.toLowerCase()}`,
      name: `Dev${name}`,
      component: load,
      meta: { title: name, parent: '/' },
    })
  }
}
