import { dirname, resolve } from 'node:path'

/** Lint rule: which layers a folder of src may import. What is loaded on demand may come from anywhere. */
const ORDER = [
  ['lib'],
  ['ui'],
  ['store', 'net', 'native'],
  ['api'],
  ['notifications', 'features'],
  ['app', 'offline'],
]
const rank = (folder) => ORDER.findIndex((layer) => layer.includes(folder))

const pathOf = (source, file) => {
  if (source.startsWith('@/')) return `/src/${source.slice(2)}`
  return source.startsWith('.') ? resolve(dirname(file), source) : ''
}
const placeOf = (path) => /\/src\/(\w+)(?:\/(\w+)(\/.+)?)?/.exec(path) ?? []

const layers = {
  create(context) {
    const [, folder, feature] = placeOf(context.filename)
    const check = ({ source }) => {
      if (!folder || !source) return
      const [, target, inside, deeper] = placeOf(pathOf(source.value, context.filename))
      if (!target) return
      if (rank(target) > rank(folder))
        context.report({
          node: source,
          message: 'Knowledge points downwards: load a higher layer on demand.',
        })
      if (
        folder === 'features' &&
        target === 'features' &&
        inside !== feature &&
        deeper &&
        deeper !== '/index'
      )
        context.report({ node: source, message: 'Features show each other only what their index exports.' })
    }
    return { ImportDeclaration: check, ExportNamedDeclaration: check, ExportAllDeclaration: check }
  },
}

/** Lint rule: the backend takes only types from the app, so that neither runs the other's code; plain rules of src/lib may be shared. */
const backend = {
  create(context) {
    if (!/\/backend\/(?!.*\.test\.ts$)/.test(context.filename)) return {}
    const check = (node) => {
      const kind = node.importKind ?? node.exportKind
      const [, folder] = node.source ? placeOf(pathOf(node.source.value, context.filename)) : []
      if (folder && folder !== 'lib' && kind !== 'type')
        context.report({
          node: node.source,
          message: 'The backend imports only types from src, and src/lib.',
        })
    }
    return { ImportDeclaration: check, ExportNamedDeclaration: check, ExportAllDeclaration: check }
  },
}

const SESSION = ['logout', 'setUser', 'setLoginToken']

/** Lint rule: a session begins, changes and ends only through src/store/session.ts. */
const session = {
  create({ filename, report }) {
    const [, folder] = placeOf(filename)
    if (!folder || folder === 'store' || filename.endsWith('.test.ts')) return {}
    return {
      MemberExpression(node) {
        if (node.object.name === 'store' && SESSION.includes(node.property.name))
          report({ node, message: 'Sessions begin and end through store/session.' })
      },
    }
  },
}

export default { meta: { name: 'house' }, rules: { layers, backend, session } }
