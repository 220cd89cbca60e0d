const asyncRequire = require('expo/internal/async-require-module');

/** Stands behind each `import()`. In a browser what several parts share is loaded first. */
async function loadPart(...part) {
  await globalThis.loadSharedModules?.();
  return asyncRequire(...part);
}

module.exports = Object.assign(loadPart, asyncRequire);
