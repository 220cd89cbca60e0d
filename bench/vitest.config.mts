import tests from '../vitest.config.mts';

/** The tests' set-up, but for one file in a process of its own. */
export default { ...tests, test: { ...tests.test, projects: undefined } };
