const { getDefaultConfig } = require('expo/metro-config');
const { withLicences } = require('./scripts/licences.cjs');

// On phones the framework's own requests send a film from its file, where Expo's hold it in memory several times, and
// an answer that breaks off fails, where Expo's give what has come of it as the whole.
process.env.EXPO_PUBLIC_USE_RN_FETCH = '1';

const config = getDefaultConfig(__dirname);
config.resolver.assetExts.push('wasm');
config.transformer.asyncRequireModulePath = require.resolve('./src/platform/loadPart.js');

// These settings are written into the modules, so modules built with others can't be taken again.
const settings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
config.cacheVersion = JSON.stringify(settings.sort());

const keyboardController = require.resolve('./src/platform/keyboardController.web.ts');

const warningMobx = require.resolve('mobx/dist/mobx.cjs.development.js');

const resolve = config.resolver.resolveRequest;
config.resolver.resolveRequest = (context, name, platform) => {
  // Receipts are drawn with a library for servers: it has no streams here, and reads pictures its own way.
  const isReceipt = /[\\/](receiptline|iconv-lite)[\\/]/.test(context.originModulePath);
  if (isReceipt && name === 'stream') return { type: 'empty' };
  if (isReceipt && name === 'pngjs')
    return context.resolveRequest(context, 'pngjs/browser', platform);
  // The pages' library asks for it by the whole of react-native-web, and does without.
  if (platform === 'web' && name === '../InteractionManager') return { type: 'empty' };
  if (platform === 'web' && name === 'react-native-keyboard-controller') {
    return { type: 'sourceFile', filePath: keyboardController };
  }
  // Browser tests hear what MobX warns of; the build that people use doesn't say it.
  if (name === 'mobx' && process.env.EXPO_PUBLIC_GALLERY === '1') {
    return { type: 'sourceFile', filePath: warningMobx };
  }
  // Its module for import() wraps the one for require() in a way that Metro can't read.
  const file = name === 'tslib' ? 'tslib/tslib.es6.js' : name;
  return (resolve ?? context.resolveRequest)(context, file, platform);
};

config.serializer.customSerializer = withLicences(config.serializer.customSerializer);

module.exports = config;
