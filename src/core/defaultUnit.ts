import { observable } from 'mobx';

/** The unit of goods that have none of their own; kept by the goods property store. */
export const defaultUnit = observable({ name: '', codeValue: 0 });
