import 'cropperjs/dist/cropper.css'

export { default } from 'cropperjs'
