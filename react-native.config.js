// The library for classic Bluetooth serves Android only; its other half would ask for accessories
// that Apple has certified. Low Energy has a library for each system.
module.exports = {
  dependencies: {
    'react-native-bluetooth-classic': { platforms: { ios: null } },
    'react-native-ble-manager': { platforms: { ios: null } },
    'react-native-ble-plx': { platforms: { android: null } },
  },
};
