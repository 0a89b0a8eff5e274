import { build } from '../../tools/build.mjs';

/** Scenarios run what a person runs: the built page, host and service. */
export default async () => {
  await build();
};
