import { observable } from 'mobx';

/** The unit of goods that have none of their own; kept by the goods property store. */
export const defaultUnit = observable({
  name: '',
  codeValue: 0,
  /** The shop has no unit in which goods could be weighed or measured. */
  areAllCounted: false,
});
