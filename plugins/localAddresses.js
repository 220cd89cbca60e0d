const { withAndroidManifest } = require('expo/config-plugins');

/** The printer program on a shop's PC has no certificate: Android has to allow plain addresses. */
module.exports = (config) =>
  withAndroidManifest(config, (changed) => {
    const [application] = changed.modResults.manifest.application;
    application.$['android:usesCleartextTraffic'] = 'true';
    return changed;
  });
