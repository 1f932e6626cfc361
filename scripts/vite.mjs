// Vite's command line without its notice about a config loader that needs a newer Node than the oldest we run on.
process.env.VITE_CONFIG_NATIVE_IGNORE_WARNING = 'true'
await import('../node_modules/vite/bin/vite.js')
