import { call } from '../../server/call';
import { answerInTest } from '../../server/contract/testContract';
import { openDemoShop } from '../../server/demo/demoShop';
import { endOffers } from '../../server/demo/seedActivities';
import { NetClient } from './NetClient';

/** Tests put the local server behind the client: no port, and a fresh demonstration shop. */
export function startTestServer() {
  openDemoShop();
  endOffers({ unitId: 1, shopId: 11, userId: 101, id: '', isBoss: true, origin: '' });
  connectTestServer();
}

/** For a client that was loaded again, as after a restart. */
export function connectTestServer(client = NetClient) {
  client.setRequestConfig({
    adapter: async (config) => {
      const form = Object.fromEntries(new URLSearchParams(String(config.data)));
      const answer = (read: Record<string, string>) => call(read, 'http://shop.test', config.url);
      // Usage statistics name no method.
      const reply = form.apiKey ? answerInTest(form, answer) : {};
      const data = JSON.parse(JSON.stringify(reply));
      return data;
    },
  });
}
