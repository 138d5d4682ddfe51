export { serializeError } from 'serialize-error';
