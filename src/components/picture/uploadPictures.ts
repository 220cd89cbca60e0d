import { UploadSvc } from '../../net/UploadSvc';
import { showError } from '../popup/showError';
import { withLoading } from '../popup/withLoading';
import { pickImages } from './pickImages';

/**
 * Lets the user choose pictures and stores them: gives the ids of those that arrived. What went wrong
 * with another one is told.
 */
export async function uploadPictures(options: Parameters<typeof pickImages>[0]) {
  const files = await pickImages(options);
  if (!files.length) return [];
  const results = await withLoading(() =>
    Promise.allSettled(files.map((file) => UploadSvc.uploadPicture(file))),
  );
  const failed = results.find((result) => result.status === 'rejected');
  if (failed) showError(failed.reason);
  return results.flatMap((result) => (result.status === 'fulfilled' && result.value) || []);
}
