/*
 * Plays the server's side of the encryption in memory and lets the real NetClient talk to it.
 * gateway holds a session key and answers by apiKey, connect puts it in place of the network as
 * the client's adapter, and the tests read its call log to see which exchanges took place. The
 * tests depend on their order within the module's state: the second one loads fresh modules to get
 * a client that has no key yet.
 */
import {
  constants,
  createCipheriv,
  createDecipheriv,
  generateKeyPairSync,
  privateDecrypt,
  randomBytes,
} from 'node:crypto';
import { expect, test, vi } from 'vitest';
import { AppConfig } from '../core/AppConfig';
import { NetClient } from './NetClient';
// The client loads these with the first encrypted request; here that would count as test time.
import './EncryptSvc';
import 'jsencrypt';

const { publicKey, privateKey } = generateKeyPairSync('rsa', { modulusLength: 1024 });
// The gateway says isProd: false below, which makes the client take this key and not the
// production one.
AppConfig.gatewayTestKey = publicKey.export({ type: 'spki', format: 'pem' }).toString();

const aes = (key: Buffer, data: Buffer, make: typeof createCipheriv | typeof createDecipheriv) => {
  // The key's length picks the cipher: 16 bytes give aes-128-ecb. The same helper encrypts or
  // decrypts, depending on the function passed as make.
  const stream = make(`aes-${key.length * 8}-ecb`, key, null);
  return Buffer.concat([stream.update(data), stream.final()]);
};

// Node refuses to take the padding off itself.
function rsaOpen(text: string) {
  const data = Buffer.from(text, 'base64');
  // What comes out is 0, 2, filler bytes without a zero, a zero, then the data. The search starts
  // at index 2 to skip the leading zero, and the data begins one past the zero it finds.
  const padded = privateDecrypt({ key: privateKey, padding: constants.RSA_NO_PADDING }, data);
  return padded.subarray(padded.indexOf(0, 2) + 1);
}

/** A gateway that counts its calls and checks every token. */
function gateway() {
  let sessionKey = Buffer.alloc(0);
  const calls: string[] = [];
  const methods: Record<string, (form: Record<string, string>) => unknown> = {
    'vx-gateway-getTimeStamp': () => ({ val: 1_790_000_000_000, isProd: false }),
    'vx-gateway-security-getAuthKey': ({ token, authcode }) => {
      expect(rsaOpen(authcode).toString()).toBe('1790000000000');
      sessionKey = randomBytes(16);
      // The client chose the secret inside token; the session key travels back encrypted under it.
      const key = aes(rsaOpen(token), sessionKey, createCipheriv).toString('base64');
      return { key, keyVer: `v${calls.length}` };
    },
    secret: ({ _sec_token, id }) => {
      const token = aes(sessionKey, Buffer.from(_sec_token, 'base64'), createDecipheriv);
      expect(token.toString()).toBe('1790000000000');
      const payload = Buffer.from(JSON.stringify({ rows: [`客户${id}`] }));
      return { val: aes(sessionKey, payload, createCipheriv).toString('base64') };
    },
  };
  function answer(form: Record<string, string>) {
    calls.push(form.apiKey);
    try {
      return { code: 0, data: methods[form.apiKey](form) };
    } catch (error) {
      // A failed expectation or decryption becomes a refusal, as from a real server, so the client
      // sees a BusinessError and drops its key.
      return { code: -1, msg: String(error) };
    }
  }
  // A new key makes tokens under the old one unreadable, although the client still holds that one.
  const restart = () => {
    sessionKey = randomBytes(16);
  };
  return { answer, calls, restart };
}

function connect(client: typeof NetClient, answer: (form: Record<string, string>) => unknown) {
  client.setRequestConfig({
    // The client hands over an encoded form, which is taken apart into the fields that the
    // gateway's methods expect.
    adapter: async (config) => {
      const data = answer(Object.fromEntries(new URLSearchParams(String(config.data))));
      return data;
    },
  });
}

const ask = (id: number) =>
  NetClient.post<{ rows: string[] }>('/api.do', { apiKey: 'secret', id }, { needEncryption: true });

test('first calls share one key exchange, and a restarted gateway is met again', async () => {
  const { answer, calls, restart } = gateway();
  connect(NetClient, answer);
  const answers = await Promise.all([ask(1), ask(2)]);
  expect(answers.map(({ data }) => data.rows[0])).toEqual(['客户1', '客户2']);
  const exchanges = () => calls.filter((call) => call.endsWith('getAuthKey')).length;
  expect(exchanges()).toBe(1);
  // Emptied in place, because the gateway goes on pushing into this same array.
  calls.length = 0;
  await ask(3);
  expect(calls).toEqual(['vx-gateway-getTimeStamp', 'secret']);

  restart();
  // The refusal itself isn't repeated; it makes the client forget its key, so the next call
  // exchanges a new one and succeeds.
  await expect(ask(4)).rejects.toThrow();
  expect((await ask(5)).data.rows).toEqual(['客户5']);
});

test('without a public key the request is not sent', async () => {
  // The fresh modules include AppConfig, so the test key set at the top is absent from it.
  vi.resetModules();
  const restarted = (await import('./NetClient')).NetClient;
  const { answer, calls } = gateway();
  connect(restarted, answer);
  const request = restarted.post('/api.do', { apiKey: 'secret' }, { needEncryption: true });
  await expect(request).rejects.toThrow('加密失败');
  // The exchange stops before getAuthKey is called, and the secret method is never reached.
  expect(calls).toEqual(['vx-gateway-getTimeStamp']);
});
