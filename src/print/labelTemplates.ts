/*
 * Puts two kinds of label templates behind one interface, so that an editor can read and save
 * either without knowing its requests. Shop labels go through PrintApi, goods code labels through
 * operations of their own.
 */
import { operation, type Rows } from '../net/operation';
import { PrintApi, type SavedTemplate } from './PrintApi';
import type { TagTemplate } from './TagTemplate';

export interface CodeTemplate extends TagTemplate {
  id: number;
  /** A label printed by it. */
  picture: string;
}

/** Where label templates of one kind are kept. */
export interface LabelTemplates {
  what: string;
  read(id?: number): Promise<TagTemplate | undefined>;
  save(template: TagTemplate, hashKey: string): Promise<SavedTemplate>;
}

export const shopLabels: LabelTemplates = {
  what: 'label template',
  read: (id) => PrintApi.fetchTagTemplate(id),
  save: (template, hashKey) => PrintApi.saveTagTemplate(template, hashKey),
};

export const findCodeTemplates = operation<Rows<CodeTemplate>>('vx-printer-findPZMTemplates');
const saveCodeTemplate = operation<SavedTemplate>('vx-printer-savePZMTemplate');

export const goodsCodeLabels: LabelTemplates = {
  what: 'goods code template',
  async read(id) {
    // A new template has no id yet, so nothing is asked for.
    if (!id) return undefined;
    const { data } = await findCodeTemplates({ jsonParam: { id } });
    // The picture is taken off, so that it isn't sent back when the template is saved.
    const [{ picture: _drawn, ...template }] = data.rows ?? [];
    return template;
  },
  async save(template, hashKey) {
    return (await saveCodeTemplate({ hashKey, jsonParam: template })).data;
  },
};
