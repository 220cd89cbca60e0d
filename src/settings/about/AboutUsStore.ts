import { makeAutoObservable, runInAction } from 'mobx';
import { AppConfig } from '../../core/AppConfig';
import { NetClient } from '../../net/NetClient';
import { codeUpdates } from '../../platform/codeUpdates';

interface Company {
  name?: string;
  telephone?: string;
  address?: string;
  caseNumber?: string;
}

/** What the application says about itself and its maker. */
export class AboutUsStore {
  data: { data?: Company } = {};
  codePushLabel = '';

  constructor() {
    makeAutoObservable(this);
  }

  getCodePushData() {
    codeUpdates.running().then(
      (update) => {
        if (!update) return;
        runInAction(() => {
          this.codePushLabel = update.label;
        });
        kzlog(`热更新->当前热更新版本(${update.label})`);
      },
      () => undefined,
    );
  }

  async getCompanyInfo() {
    const reply = await NetClient.postFullUrl<Company>(AppConfig.oaUrls[0], {
      interfaceid: 'qf-1117',
      pk: 1,
    });
    runInAction(() => {
      this.data = reply;
    });
    return reply;
  }
}
