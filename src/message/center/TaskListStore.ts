import type { ListParams } from '../../components/list/ListBaseStore';
import { type AsyncTask, messageApi } from '../messageApi';
import { CentreListStore } from './CentreListStore';

/** What the server does for the shop in the background, or the files alone that it made. */
export class TaskListStore extends CentreListStore<AsyncTask> {
  constructor(private readonly bizTypes?: 'EXPORT') {
    super();
  }

  executeRequest(params: ListParams) {
    const { bizTypes } = this;
    return messageApi.fetchAsyncTaskList({ ...params, ...(bizTypes && { bizTypes }) });
  }
}
