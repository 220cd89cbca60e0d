import { observable } from 'mobx';

/** Whether the server has offered a newer version since the start. */
export const newerVersion = observable.box(false);
