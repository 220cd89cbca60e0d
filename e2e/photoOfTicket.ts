import type { Page } from '@playwright/test';
import { wholesalerPath } from '../server/main';

/** The paper of the wholesaler's last sale, as a photo. */
export async function photoOfTicket(page: Page) {
  await page.goto(wholesalerPath);
  await page.getByRole('link', { name: '小票' }).first().click();
  const photo = page.locator('#photo[href]');
  await photo.waitFor();
  const address = (await photo.getAttribute('href')) as string;
  const buffer = Buffer.from(address.split(',')[1], 'base64');
  return { name: 'ticket.png', mimeType: 'image/png', buffer };
}
