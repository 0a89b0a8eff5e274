import { build, buildKit } from '../../tools/build.mjs';

/** Scenarios run what a person runs: the built page, host and service. */
export default async () => {
  await Promise.all([build(), buildKit()]);
};
