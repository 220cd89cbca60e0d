/**
 * Newer scripts come from an address of the maker's, and only with the signature that belongs to his
 * certificate. A build without these two settings takes none.
 */
module.exports = (config) => {
  const { CODE_UPDATE_URL: url, CODE_UPDATE_CERTIFICATE: codeSigningCertificate } = process.env;
  const signed = {
    url,
    codeSigningCertificate,
    checkAutomatically: 'NEVER',
    codeSigningMetadata: { keyid: 'main', alg: 'rsa-v1_5-sha256' },
    requestHeaders: { 'expo-channel-name': process.env.EXPO_PUBLIC_CODE_UPDATE_KEY || 'main' },
  };
  config.runtimeVersion = { policy: 'appVersion' };
  config.updates = url && codeSigningCertificate ? signed : { enabled: false };
  return config;
};
