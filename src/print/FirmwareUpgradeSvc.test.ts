import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, test } from 'vitest';
import { setupLogger } from '../core/usage/AppLogger';
import { FirmwareUpgradeSvc } from './FirmwareUpgradeSvc';

setupLogger();

test.each([
  ['firmware', 200, 'application/octet-stream', 'ROM', 'Uk9N'],
  ['nothing', 200, 'application/octet-stream', '', undefined],
  ['the login page of a network', 200, 'text/html', '<html>', undefined],
  ['no such file', 404, 'application/octet-stream', 'ROM', undefined],
])('the maker’s server gives %s', async (_case, status, type, content, expected) => {
  const server = createServer((_request, response) => {
    response.writeHead(status, { 'Content-Type': type }).end(content);
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const { port } = server.address() as AddressInfo;
  const upgradeUrl = `http://127.0.0.1:${port}/firmware.bin`;
  const download = FirmwareUpgradeSvc.downloadFirmware({ name: 'firmware.bin', upgradeUrl });
  if (expected) expect(await download).toBe(expected);
  else await expect(download).rejects.toThrow('固件下载失败');
  server.close();
});
