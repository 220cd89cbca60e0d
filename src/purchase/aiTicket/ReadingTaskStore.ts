import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { loadInBackground } from '../../core/loading/loadAgain';
import { newHashKey } from '../../core/saving/newHashKey';
import { SaveKey } from '../../core/saving/SaveKey';
import { UploadSvc } from '../../net/UploadSvc';
import { AiTicketApi, ITicketStatus, type ReadingTask } from './AiTicketApi';

/** What was photographed to be read: tickets of suppliers, or labels of goods. */
export class ReadingTaskStore extends ListBaseStore<ReadingTask> {
  override cellKey = 'id';
  private readonly linkKey = new SaveKey();

  constructor(readonly kind: 'ticket' | 'label') {
    super();
  }

  executeRequest(params: ListParams) {
    return AiTicketApi.getOcrTicketList({ ...params, kind: this.kind });
  }

  get isReading() {
    return this.dataSource.some(({ state }) => state === ITicketStatus.Parsing);
  }

  private get isLabel() {
    return this.kind === 'label' ? 1 : 0;
  }

  async uploadPhoto(path: string) {
    const docId = await UploadSvc.uploadPicture(path);
    await AiTicketApi.ocrTicket({ docId, isLabel: this.isLabel, hashKey: newHashKey() });
  }

  /** One after another, so that each can say how far it is; those that fail don't stop the others. */
  async uploadPhotos(paths: string[], onProgress: (current: number, total: number) => void) {
    let successCount = 0;
    for (const [index, path] of paths.entries()) {
      onProgress(index + 1, paths.length);
      const isSent = await this.uploadPhoto(path).then(
        () => true,
        () => false,
      );
      if (isSent) successCount += 1;
    }
    return { successCount, failedCount: paths.length - successCount };
  }

  readLink(link: string) {
    return this.linkKey.saveForm({ link, isLabel: this.isLabel }, AiTicketApi.ocrTicket);
  }

  async remove({ id }: ReadingTask) {
    await AiTicketApi.deleteOcrTicketTask({ id });
    await loadInBackground(() => this.reload());
  }
}
