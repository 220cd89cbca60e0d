// The library for classic Bluetooth serves Android only; its other half would ask for accessories
// that Apple has certified.
module.exports = {
  dependencies: {
    'react-native-bluetooth-classic': { platforms: { ios: null } },
    'react-native-background-timer': { platforms: { ios: null } },
  },
};
