import { SaveKey } from '../../core/saving/SaveKey';
import { operation } from '../../net/operation';

const save = operation('vx-rofa-feedback-save');

const saveKey = new SaveKey('feedback');

export const FeedbackSvc = {
  /** What a user wishes for a part of the application, the `module`. */
  async save(module: string, content: string): Promise<void> {
    await saveKey.saveForm({ jsonParam: { module, content } }, save);
  },
};
