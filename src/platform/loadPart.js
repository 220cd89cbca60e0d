const asyncRequire = require('expo/internal/async-require-module');

/** What the loaders of scripts say of one that didn't come. */
const NOT_LOADED = /^Loading module |is missing$/;

let texts;

/** Every part may show texts that the start does without. */
function loadTexts() {
  if (texts) return texts;
  // They are a part as well, which waits for nothing.
  texts = Promise.resolve();
  texts = import('../core/texts/laterTexts').catch((error) => {
    texts = undefined;
    throw error;
  });
  return texts;
}

/** Stands behind each `import()`. In a browser what several parts share is loaded first. */
async function loadPart(...part) {
  try {
    await Promise.all([loadTexts(), globalThis.loadSharedModules?.()]);
    return await asyncRequire(...part);
  } catch (error) {
    if (!NOT_LOADED.test(error?.message)) throw error;
    const { t } = require('../core/texts/i18n');
    throw Object.assign(new Error(t('notConnected')), { cause: error });
  }
}

module.exports = Object.assign(loadPart, asyncRequire);
