import type { Json } from '../core/Json';
import { RequestSvc } from '../net/RequestSvc';

export const JumPages = { DIARY_REPORT: 'diaryReport' } as const;

interface Navigation {
  navigate(name: string, params?: Record<string, Json>): void;
}

/** Opens the business server's web pages inside the application. */
export class QkH5Svc {
  private static readonly instance = new QkH5Svc();

  static getInstance() {
    return QkH5Svc.instance;
  }

  private baseUrl = '';

  async jumpTo(
    page: string,
    navigation?: Navigation,
    extParams?: Json,
    messageHandler?: (message: Json) => void,
  ) {
    if (!this.baseUrl) {
      const { data } = await RequestSvc.startRequest({ apiKey: 'vx-osm-rofa-getH5Url' });
      this.baseUrl = data?.val ?? '';
    }
    const query = extParams ? `?extParams=${encodeURIComponent(JSON.stringify(extParams))}` : '';
    const url = `${this.baseUrl}/qkh5/#/${page}${query}`;
    navigation?.navigate('WebScreen', { url, messageHandler });
  }
}
