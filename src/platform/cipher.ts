import { ModeOfOperation, padding } from 'aes-js';
import { getRandomValues } from 'expo-crypto';

const toBase64 = (bytes: Uint8Array) => btoa(String.fromCharCode(...bytes));
const fromBase64 = (text: string) => Uint8Array.from(atob(text), (letter) => letter.charCodeAt(0));

/** AES in ECB mode and RSA with PKCS#1 v1.5, as the server's gateway speaks them. */
export const cipher = {
  utf8: (text: string): Uint8Array => new TextEncoder().encode(text),

  aesEncrypt(text: string, key: Uint8Array) {
    return toBase64(new ModeOfOperation.ecb(key).encrypt(padding.pkcs7.pad(cipher.utf8(text))));
  },

  aesDecrypt(text: string, key: Uint8Array): Uint8Array {
    return padding.pkcs7.strip(new ModeOfOperation.ecb(key).decrypt(fromBase64(text)));
  },

  /** False when the text can't be encrypted, for instance without a key. */
  async rsaEncrypt(text: string, publicKey: string) {
    if (!publicKey) return false;
    // The library would take predictable numbers on a phone.
    if (!globalThis.crypto) Object.assign(globalThis, { crypto: { getRandomValues } });
    const { JSEncrypt } = await import('jsencrypt');
    const rsa = new JSEncrypt();
    rsa.setPublicKey(publicKey);
    return rsa.encrypt(text);
  },
};
