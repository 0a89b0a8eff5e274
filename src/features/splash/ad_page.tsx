export const AdPage = () => null;
