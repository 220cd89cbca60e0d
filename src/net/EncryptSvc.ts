/*
 * Secures the parameters of a request and opens its encrypted answer. encrypt fetches the server's
 * time, makes sure that a session key exists and adds a token made of both; the caller keeps the
 * returned key and hands it to decryptRes. The session key is held as a promise, so requests that
 * start together wait for one exchange. It stays until forgetKey is called.
 */
import { AppConfig } from '../core/AppConfig';
import { t } from '../core/texts/i18n';
import { cipher } from '../platform/cipher';
import { randomUuid } from '../platform/randomUuid';
import type { NetClient, Params, ServerResponse } from './NetClient';

interface SessionKey {
  bytes: Uint8Array;
  keyVer: string;
}

/** Some methods answer under a key that the server's gateway hands out once. */
export class EncryptSvc {
  private static instance?: EncryptSvc;

  static getInstance(client: Pick<typeof NetClient, 'post'>) {
    // The client of the first call is kept; later arguments are ignored.
    EncryptSvc.instance ??= new EncryptSvc(client);
    return EncryptSvc.instance;
  }

  private exchange?: Promise<SessionKey>;

  private constructor(private client: Pick<typeof NetClient, 'post'>) {}

  /** The parameters with the gateway's token, and the key of their answer. */
  async encrypt(params: Params) {
    const { data } = await this.client.post<{ val: number; isProd?: boolean }>('/api.do', {
      apiKey: 'vx-gateway-getTimeStamp',
    });
    const timeStamp = String(data.val);
    // A missing isProd counts as production. The catch clears the field, since a stored rejection
    // would fail all later requests too.
    this.exchange ??= this.exchangeKey(timeStamp, data.isProd !== false).catch((error) => {
      this.forgetKey();
      throw error;
    });
    const key = await this.exchange;
    const secured: Params = {
      ...params,
      _sec_keyVer: key.keyVer,
      _sec_token: cipher.aesEncrypt(timeStamp, key.bytes),
    };
    return { secured, key };
  }

  decryptRes<Data>(
    response: ServerResponse<{ val: string }>,
    key: SessionKey,
  ): ServerResponse<Data> {
    // Text that the key doesn't open, or that isn't JSON, throws here.
    return { data: JSON.parse(this.decrypt(response.data.val, key)) };
  }

  decrypt(text: string, key: SessionKey) {
    return new TextDecoder().decode(cipher.aesDecrypt(text, key.bytes));
  }

  /** The next request asks for a new one: a restarted gateway no longer knows the old. */
  forgetKey() {
    this.exchange = undefined;
  }

  private async exchangeKey(timeStamp: string, isProd: boolean): Promise<SessionKey> {
    // These 16 characters become the AES key, as UTF-8 bytes, under which the gateway returns the
    // session key.
    const secret = randomUuid().slice(0, 16);
    const publicKey = isProd ? AppConfig.gatewayKey : AppConfig.gatewayTestKey;
    const token = await cipher.rsaEncrypt(secret, publicKey);
    const authcode = await cipher.rsaEncrypt(timeStamp, publicKey);
    if (!token || !authcode) throw new Error(t('encryptionFailed'));
    // Asked without needEncryption, which would lead back into encrypt and wait for this very
    // exchange.
    const { data } = await this.client.post<{ key: string; keyVer: string }>('/api.do', {
      apiKey: 'vx-gateway-security-getAuthKey',
      pubKeyType: 'appAuth',
      authcode,
      token,
      pubKeyVer: 'V3',
    });
    return { bytes: cipher.aesDecrypt(data.key, cipher.utf8(secret)), keyVer: data.keyVer };
  }
}
